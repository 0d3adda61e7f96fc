/** Whether an address tells by its name that it leads to one file. Many tell nothing, and most of those lead to playlists. */
export const isFilmUrl = (url: string): boolean => /^[^?#]*\.(?:mp4|m4v|mov|webm|mkv)(?=$|[?#])/i.test(url);

/** The same for a playlist. */
export const isPlaylistUrl = (url: string): boolean => /\.m3u8(?=$|[?#])/i.test(url);

export const PLAYLIST_BEGINS = '#EXTM3U';
export const isPlaylist = (text: string): boolean => text.trimStart().startsWith(PLAYLIST_BEGINS);

export interface LocalTrack {
  name: string;
  language?: string | null;
  /** The name of its playlist. */
  rosterName: string;
}

interface LocalAudio {
  tracks: readonly (LocalTrack & { isDefault: boolean })[];
  codecs?: string | null;
}

const lines = (...all: string[]) => all.map((line) => `${line}\n`).join('');

function media(type: 'AUDIO' | 'SUBTITLES', group: string, track: LocalTrack, switches: readonly string[]): string {
  const attributes = [
    `TYPE=${type}`,
    `GROUP-ID="${group}"`,
    `NAME="${track.name.replaceAll('"', '')}"`,
    ...(track.language ? [`LANGUAGE="${track.language}"`] : []),
    'AUTOSELECT=YES',
    ...switches,
    `URI="${track.rosterName}"`,
  ];
  return `#EXT-X-MEDIA:${attributes.join(',')}`;
}

/** The master playlist of a copy: one quality, its voices and its captions. */
export function composeLocalRootRoster(
  videoName: string,
  bandwidth: number,
  subtitles: readonly LocalTrack[],
  audio?: LocalAudio | null,
): string {
  const voices = audio?.tracks ?? [];
  const leading = Math.max(
    0,
    voices.findIndex(({ isDefault }) => isDefault),
  );
  const hasVoices = voices.length > 0;
  const stream = [
    `BANDWIDTH=${Math.max(1, Math.round(bandwidth))}`,
    ...(hasVoices && audio?.codecs ? [`CODECS="${audio.codecs}"`] : []),
    ...(hasVoices ? ['AUDIO="aud"'] : []),
    ...(subtitles.length > 0 || !hasVoices ? ['SUBTITLES="subs"'] : []),
  ];
  return lines(
    '#EXTM3U',
    '#EXT-X-VERSION:3',
    ...voices.map((track, index) => media('AUDIO', 'aud', track, [`DEFAULT=${index === leading ? 'YES' : 'NO'}`])),
    ...subtitles.map((track) => media('SUBTITLES', 'subs', track, ['DEFAULT=NO', 'FORCED=NO'])),
    `#EXT-X-STREAM-INF:${stream.join(',')}`,
    videoName,
  );
}

/** A playlist of one file that holds all captions. */
export function composeSubtitleMediaRoster(fileName: string, durationSec: number): string {
  const sec = Math.max(0, durationSec);
  return lines(
    '#EXTM3U',
    '#EXT-X-VERSION:3',
    `#EXT-X-TARGETDURATION:${Math.max(1, Math.ceil(sec))}`,
    '#EXT-X-MEDIA-SEQUENCE:0',
    '#EXT-X-PLAYLIST-TYPE:VOD',
    `#EXTINF:${sec.toFixed(3)},`,
    fileName,
    '#EXT-X-ENDLIST',
  );
}

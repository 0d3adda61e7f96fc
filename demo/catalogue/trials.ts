/** Films that show the player something special; the stream routes act each of these out. */
export type Trial =
  | 'everything'
  | 'plain'
  | 'link-404'
  | 'link-403'
  | 'link-empty'
  | 'slow-line'
  | 'captions-refused'
  | 'moves-away'
  | 'stops-delivering'
  | 'undecodable'
  | 'slow-copy'
  | 'short-link'
  | 'whole-file'
  | 'sealed';

interface TrialReel {
  id: string;
  title: string;
  plot: string;
  minutes: number;
  trial: Trial;
}

export const TRIAL_REELS: TrialReel[] = [
  {
    id: 'trial-everything',
    title: 'Everything at Once',
    plot: 'Three picture sizes and one more with a wide colour range, three sound tracks, subtitles, seek pictures, an intro to skip and credits.',
    minutes: 24,
    trial: 'everything',
  },
  {
    id: 'trial-plain',
    title: 'Plain Picture',
    plot: 'One picture size, one sound track, no subtitles and no seek pictures.',
    minutes: 21,
    trial: 'plain',
  },
  {
    id: 'trial-link-404',
    title: 'Not Here Any More',
    plot: 'The service no longer has this film: its link is answered with 404.',
    minutes: 90,
    trial: 'link-404',
  },
  {
    id: 'trial-link-403',
    title: 'Not for This Account',
    plot: 'The service refuses this film: its link is answered with 403.',
    minutes: 90,
    trial: 'link-403',
  },
  {
    id: 'trial-link-empty',
    title: 'The Missing Link',
    plot: 'The service answers, but without a link.',
    minutes: 90,
    trial: 'link-empty',
  },
  {
    id: 'trial-slow-line',
    title: 'A Very Slow Line',
    plot: 'The first request for the link gets no answer; the second takes three seconds.',
    minutes: 24,
    trial: 'slow-line',
  },
  {
    id: 'trial-captions-refused',
    title: 'Refused Subtitles',
    plot: 'Subtitles are listed, but the stream host refuses to hand them out.',
    minutes: 24,
    trial: 'captions-refused',
  },
  {
    id: 'trial-moves-away',
    title: 'Moving House',
    plot: 'Two minutes after the start the stream host has moved: the old link is gone and a new one must be asked for.',
    minutes: 24,
    trial: 'moves-away',
  },
  {
    id: 'trial-stops-delivering',
    title: 'The Long Silence',
    plot: 'After one minute the stream host stops delivering without a word.',
    minutes: 24,
    trial: 'stops-delivering',
  },
  {
    id: 'trial-undecodable',
    title: 'Garbled Picture',
    plot: 'The first pieces of this stream can’t be decoded.',
    minutes: 24,
    trial: 'undecodable',
  },
  {
    id: 'trial-slow-copy',
    title: 'A Slow Crossing',
    plot: 'It plays as any other film, but each of its pieces takes its time: there is something to see while it is downloaded.',
    minutes: 3,
    trial: 'slow-copy',
  },
  {
    id: 'trial-short-link',
    title: 'Gone in a Minute',
    plot: 'A link to this film works for one minute. A download takes longer, and needs more than one.',
    minutes: 8,
    trial: 'short-link',
  },
  {
    id: 'trial-whole-file',
    title: 'All in One Piece',
    plot: 'One plain file without a playlist: a download doesn’t ask for its quality.',
    minutes: 1,
    trial: 'whole-file',
  },
  {
    id: 'trial-sealed',
    title: 'Under Seal',
    plot: 'Its pieces are encrypted: it can be watched, but not downloaded.',
    minutes: 3,
    trial: 'sealed',
  },
];

export const TRIAL_SAGA = {
  id: 'trial-saga',
  title: 'Six Short Parts',
  plot: 'Two seasons of three short chapters, for going on to the next chapter and back to the last.',
};

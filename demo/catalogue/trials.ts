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
  | 'undecodable';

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
];

export const TRIAL_SAGA = {
  id: 'trial-saga',
  title: 'Six Short Parts',
  plot: 'Two seasons of three short chapters, for going on to the next chapter and back to the last.',
};

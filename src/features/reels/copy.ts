/** The texts of the television pages of films and series. */
export const TV_TEXT = {
  allGenres: 'qj0cz9e3',
  genres: 'qei8a3jv',
  reels: 'qhc93mc8',
  sagas: 'q56naq9l',
  reruns: 'q2xkd5c2',
  sports: 'q2v0ngva',
  reelsFault: 'q45d1ybu',
  sagasFault: 'qeb5yxge',
  reelsEmpty: 'qbh6v43o',
  sagasEmpty: 'qei5jz0d',
  reelsCategoryEmpty: 'qhn4hqd8',
  sagasCategoryEmpty: 'q82jl6pq',
  categoryFault: 'qhhaq115',
  reelFault: 'q5cdd46a',
  sagaFault: 'qf0e92q6',
  retry: 'qhp6k781',
  back: 'qdeqd43k',
  fromStart: 'q9c9oxri',
  trailer: 'q4cxpwai',
  pin: 'qamzmf7k',
  unpin: 'q8bppes8',
  markWatched: 'q298fg4c',
  watched: 'qbivw8kn',
  writer: 'q9km0l85',
  director: 'qh1r04ig',
  cast: 'q6l5c2pj',
  company: 'q4wy3qmc',
  audio: 'q6pf85qb',
  readMore: 'qj2kwtl8',
  readLess: 'qhfhuirw',
  arcCount: 'qeu6a7yc',
  moreChapters: 'q5ceag84',
  arc: 'qg7vxr88',
  arcWatched: 'qgeo58yw',
  chapterCount: 'q6lfihoz',
  noChapters: 'qex66rb5',
  runtimeMinutes: 'qftg0wfv',
  chapterCode: 'qgmcmibs',
  chapterBadge: 'q926s37c',
  like: 'q68hh37y',
  love: 'qhgs35g4',
  dislike: 'q5dbrcbi',
} as const;

/** What a play button says, and what stands beside it. */
export const LABEL = {
  play: 'q4tyu127',
  resume: 'q91ywr5l',
  playAgain: 'qaet1saz',
  resumeChapter: 'q3w3104s',
  playChapter: 'qd66ld4y',
  hoursLeft: 'qj8kxxcl',
  wholeHoursLeft: 'qn9hf4cx',
  minutesLeft: 'qci0wobl',
  reels: 'qhc93mc8',
  sagas: 'q56naq9l',
  chapterFallback: 'qa7p7ght',
} as const;
export const TALLY_COPY = { watchedCount: 'qvpvhu2g', watchedInArc: 'q47b2jfz' } as const;
export const POSTER_BADGE = { watched: 'q9i7ajz0', fresh: 'q3zrq3za' } as const;

/** Under the title of a series' chapters. */
export const SAGA_LINE_TEXT = { oneArc: 'qaj43usl', arcs: 'qbolkm06' } as const;
/** Takes `arc` and `chapter`. */
export const NEIGHBOUR_TAG = 'qbk4gouv';

/** The phone's pickers. Those with a name take `name`. */
export const PICK_COPY = {
  closePicker: 'qfhh2zm3',
  close: 'q9hyl7ui',
  switchOff: 'qd12q46j',
  switchOn: 'q4f5dzwn',
  clearDefault: 'q928mmfs',
  makeDefault: 'qfpc0kxc',
} as const;

/** Asked before a half-filled form is left. */
export const LEAVE_COPY = { title: 'qv6pn2ka', message: 'qe9tz4mw', leave: 'qk3hr8xu' } as const;

/** The phone's pages of films and series. */
export const COPY = {
  seeAll: 'qcv883l5',
  pickCategory: 'qfmj3v9z',
  empty: 'q64mb57h',
  pageError: 'qj17mq3s',
  railError: 'qb1hydjc',
  watched: 'q9i7ajz0',
  markWatched: 'qczh1oap',
  trailer: 'q4sy2gh0',
  pin: 'qamzmf7k',
  unpin: 'q8bppes8',
  rate: 'q22aywb1',
  like: 'q68hh37y',
  love: 'qhgs35g4',
  dislike: 'q5dbrcbi',
  restart: 'qd6jwwn6',
  readMore: 'q19jr0jh',
  showLess: 'q1s9hxj7',
  genres: 'qei8a3jv',
  writer: 'qimgjui5',
  director: 'qfhye6rg',
  cast: 'qa45kl2o',
  company: 'q9phtpqy',
  audio: 'qelgtfuk',
  imdb: 'qf8f6ot5',
  detailError: 'qc6sv80s',
  details: 'q6y3yhvd',
  chapters: 'qigb2syg',
  /** Takes `number`. */
  arc: 'qqxkung9',
  pickArc: 'qa68az1v',
  markArc: 'q68zdaoe',
  arcWatched: 'q6ne3emx',
  /** Takes `hours` and `minutes`. */
  hours: 'qh5tv2mc',
  /** Takes `hours`. */
  wholeHours: 'qw3hk9ze',
  /** Takes `minutes`. */
  minutes: 'qm8rn4ub',
  /** Takes `minutes`. */
  watchedMinutes: 'q2w1lxxg',
  noDetails: 'qerffxfi',
  noChapters: 'qen3vl80',
  /** On the play button. Takes `arc` and `chapter`. */
  chapterBadge: 'q36pv2gy',
  /** Takes `arc` and `chapter`. */
  chapterAt: 'q7e1ffo3',
  all: 'q5dy9nes',
  reels: 'qhc93mc8',
  sagas: 'q56naq9l',
  reruns: 'q2xkd5c2',
  sports: 'q2v0ngva',
  dragHint: 'qahzkxhq',
  retry: 'qhp6k781',
  back: 'qdeqd43k',
} as const;

export const PHONE_FIND_COPY = { closeFilters: 'qepxe1hu' } as const;

export const PHONE_HOME_COPY = { showingMore: 'q9cst69c' } as const;

/** `value` takes `position` and `duration`. */
export const SEEK_BAR_COPY = { label: 'q4kqixpg', value: 'q1cb3frh' } as const;

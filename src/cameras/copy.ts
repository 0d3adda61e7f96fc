/** Text keys of the camera mode. */
export const SIGHT_COPY = {
  live: 'q2xxx9cf',
  timeline: 'qjnjd4t0',
  patrol: 'q4ukjb58',
  settings: 'q4byyl7v',
  offline: 'qe31du1r',
  noNetwork: 'qtxd7sxc',
  add: 'ql4sz5he',
  back: 'qdeqd43k',
  delete: 'q9klkyuu',
  name: 'q1n2xsr5',
  room: 'q93iiti0',
  noRoom: 'qdrelsxe',
  sleeping: 'q4b8b6vg',
  recording: 'qh9iu4s0',
  play: 'q4tyu127',
  pause: 'q465xj4l',
  retry: 'qeco3vup',
  health: 'qaygbwuq',
} as const;

export const VITALS_COPY = {
  online: 'q2faoawl',
  offline: 'q6h9wdom',
  unknown: 'qad4vmte',
  startup: 'qer6izh4',
  kbps: 'qa6ddguv',
  mbps: 'q6owv7z9',
} as const;

export const WALL_COPY = { empty: 'q3bjx4wr', emptyHint: 'q7setfnm', count: 'qfakpvhk' } as const;

export const VIEW_COPY = {
  asleep: 'q7bak42c',
  live: 'qgdsqbmz',
  auto: 'q8io3m47',
  native: 'qfn0b9ek',
  vlc: 'qeo1pbs9',
  ownZone: 'qjmjccem',
  save: 'qb85hgkw',
  saved: 'qie0zzr4',
  timezone: 'q8mijgzi',
  engine: 'q6id8cnt',
  wake: 'q6gx383d',
  sleep: 'qi84f65l',
  zoom: 'q7s1ekwx',
  panHint: 'qa1btprs',
  audio: 'qelgtfuk',
  record: 'q8wb3bo0',
  deleteTitle: 'qdy8itgx',
  deleteMessage: 'q3tl9fg0',
} as const;

export const ADD_COPY = {
  code: 'qb8w1d3b',
  codePlaceholder: 'qh4p49u0',
  codeHint: 'qhze6rpl',
  examples: 'qex6kfqd',
  byAddress: 'qj4p08pv',
  marque: 'qd26rqlm',
  host: 'qf8im1z8',
  port: 'q1m654o9',
  user: 'qebhzydt',
  password: 'qigil5o6',
  newRoomName: 'qadit5ke',
  newRoom: 'qfi4fq43',
  address: 'q52v94li',
  unreadable: 'q84hljaz',
  hostMissing: 'q1iw7d3w',
} as const;

export const HEALTH_COPY = {
  intro: 'q72sfbjo',
  state: 'qb68k2hc',
  startup: 'q2i8qypq',
  bitrate: 'qxfm86lm',
  lastSeen: 'q47g32qx',
} as const;

export const PATROL_COPY = {
  intro: 'qeema95d',
  scope: 'q3gy5sdn',
  all: 'q5wu2cud',
  interval: 'q984am8s',
  seconds: 'qh6dv5jm',
  empty: 'q82a0df7',
  start: 'q6pj3vto',
  order: 'qflqmjah',
  hint: 'q3n4dkpk',
} as const;

export const CLIP_COPY = {
  empty: 'q36f07mp',
  emptyLane: 'q6ngp845',
  stepBack: 'qb2m2aj3',
  stepForward: 'q6q7wmx5',
  /** Takes `value`, as does the next one. */
  megabytes: 'q9v90kqq',
  gigabytes: 'q4aioqby',
  deleteTitle: 'qcez6sa6',
  deleteMessage: 'qbsq1snn',
} as const;

export const SIGHT_PREFS_COPY = {
  application: 'q3mm3fv7',
  language: 'q2hie2e4',
  version: 'q5zznegd',
  openHealth: 'q40qhitf',
  account: 'qhr2iio3',
  signOut: 'qkjv0fma',
  erase: 'qizax20h',
  website: 'qbziaibr',
  websiteHint: 'qebh81hl',
  signOutTitle: 'q832ga1s',
  signOutMessage: 'q22sq2ss',
  eraseTitle: 'qdnu2vqv',
  eraseMessage: 'q25bc2ei',
  eraseGoOn: 'qgat6dk8',
  eraseLastTitle: 'qcc8howj',
  eraseLastMessage: 'q8hu8xdx',
} as const;

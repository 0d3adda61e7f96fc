/** Text keys of the phone's camera mode, beside those that it shares with the television. */
export const PHONE_SIGHT_COPY = {
  rooms: 'qd9wwv2k',
  clips: 'q2xjuik2',
  room: 'qg8qpsuw',
  noRoom: 'q5lr52es',
  health: 'qcznaglx',
  snapshots: 'qgltpd59',
  prefs: 'qbgqixuy',
  elsewhere: 'qdrlo8d9',
} as const;

export const ROOMS_COPY = { count: 'qi9ilrbl', emptyHint: 'qj5u2pe5', holdHint: 'q957ornw' } as const;

export const LIVE_COPY = {
  full: 'qhxrxrfo',
  exitFull: 'qhv09dr2',
  resetZoom: 'q85nmyxi',
  pictureInPicture: 'qdu8nlck',
  cast: 'q5pby4bh',
} as const;

export const PHONE_VITALS_COPY = {
  online: 'q5co00r7',
  offline: 'qefcagyj',
  unknown: 'qb9wrj79',
  ms: 'q6acfogh',
  s: 'q81x48wq',
  kbps: 'q3g4pmwn',
  mbps: 'q39mno2s',
} as const;

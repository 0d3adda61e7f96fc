export const FAULT_COPY = {
  notAvailable: 'q3q7jd24',
  failed: 'qddlor3f',
  stopped: 'qamw4d0v',
  timedOut: 'qg29esgn',
  frozenOffline: 'qagxydg9',
  frozen: 'qe124uey',
} as const;

/** Titles of the pickers and the words on their rows. */
export const PICK_COPY = {
  voice: 'q6pf85qb',
  script: 'q8whbn5v',
  grade: 'q8e5s98t',
  pace: 'qjoqj9xh',
  off: 'q56tgolq',
  numbered: 'qf5edvya',
  refused: 'qacj1yrs',
  hdrGrade: 'q1xbz4f5',
  autoGrade: 'qew4qb6q',
  auto: 'q8io3m47',
  autoKey: 'q2nb1drs',
  hdrOffered: 'q50aw8bq',
  noHdr: 'q31dtatm',
  starred: 'q928mmfs',
  star: 'qfpc0kxc',
  close: 'qfhh2zm3',
} as const;

export const NO_HDR_COPY = { title: 'qfq0nrxv', message: 'q6x3t9xy', seen: 'qeqfspvp' } as const;

/** What stands in the place of a picture. */
export const SURFACE_COPY = {
  noPicture: 'qj2zglqa',
  noTilePicture: 'qrqn86j4',
  noVideo: 'qvrfap03',
  noEngine: 'qhn6qltp',
} as const;

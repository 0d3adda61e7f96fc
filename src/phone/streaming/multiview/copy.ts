/** What only the phone's multiview says; the rest stands in the feature's own table. */
export const PHONE_MULTIVIEW_COPY = {
  count: 'q4vr5u68',
  close: 'q4mn0h37',
  add: 'qg9jepzz',
  grid: 'q2d0g18d',
  spotlight: 'qg7b06nn',
  heard: 'q9oqmav8',
  options: 'qh5r6z6v',
  refused: 'q86e5r0j',
  offline: 'qe31du1r',
  unavailable: 'qiaj4qi0',
  full: 'qhxrxrfo',
  exitFull: 'qhv09dr2',
  remove: 'quub70y9',
  dragHint: 'q3s8hqpw',
  fullHint: 'q94lshki',
  tapHint: 'q5ku78pp',
  hearing: 'q2okbbjs',
  addMany: 'q7oi6cv9',
  closePicker: 'qfhh2zm3',
  noStations: 'q5quob7n',
  more: 'qitxjloy',
} as const;

/** By the plural band of the cap. */
export const TRIMMED_COPY = { one: 'qb92hb88', few: 'q4f4ryr9', many: 'qavovoc7' } as const;
export const EMPTY_COPY = { one: 'qhrrnk6d', few: 'qd06apil', many: 'qa5ti8qj' } as const;

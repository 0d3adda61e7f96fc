export const CHECKUP_COPY = {
  start: 'q3el32p2',
  stop: 'qgcukt02',
  again: 'qf5ds4h4',
  code: 'q2ll9lmi',
  codeCaption: 'qj3apey0',
  device: 'qcdq1s3s',
  last: 'q4ylr941',
  lastMissing: 'q5875iee',
  idle: 'q731q2of',
  running: 'qggj7rle',
  unavailable: 'qa5yzoi7',
  nothing: 'qan5ac33',
  firstByte: 'q6ki2eva',
  rate: 'qjoqj9xh',
} as const;

export const SIDE_COPY = { vod: 'qcqp7ze4', live: 'q8ggw1c6', sport: 'q2v0ngva' } as const;

export const UNIT_COPY = {
  ms: 'qer6izh4',
  mbps: 'q39mno2s',
  mebibytes: 'qgbvm7wq',
  gibibytes: 'qbook1y4',
  seconds: 'q3fbf0bk',
} as const;

export const DEVICE_COPY = {
  model: 'q85qi9wq',
  hardware: 'q3g5r79z',
  system: 'qiqdbjn7',
  class: 'q9yef5f5',
  memory: 'qbj215lz',
  appMemory: 'q2cd5pxb',
  app: 'q5zznegd',
  formats: 'qfbo42ft',
  systemLevel: 'q45i3c85',
  lowClass: 'qdndbdyw',
  otherClass: 'q3e8r5p6',
} as const;

export const SCREENING_COPY = {
  title: 'q2cwvqrj',
  startup: 'qcjdixbj',
  stalls: 'qisr0zkb',
  bitrate: 'q3l6ra60',
  size: 'qdlcwop7',
  codecs: 'qf9f4hmx',
  player: 'qdnbqpiq',
  fault: 'qd3w68rl',
  stallCount: 'q2014msj',
  bothRates: 'qa0hrpoz',
  sizeValue: 'qjjw6gxi',
  vlc: 'qeo1pbs9',
  native: 'qfn0b9ek',
} as const;

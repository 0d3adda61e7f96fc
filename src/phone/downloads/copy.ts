import type { StashItem, StashStatus } from './stash.types';

/** The texts of downloads. */
export const STASH_COPY = {
  download: 'q8h8sdek',
  preparing: 'q9fcwu61',
  downloadArc: 'q68gcs76',
  arcSaving: 'q6j2lv8q',
  arcSaved: 'qeoj746t',
  gigabytes: 'q4aioqby',
  megabytes: 'q9v90kqq',
  doneOfAbout: 'q98mid21',
  doneOf: 'q90jbzzz',
  failed: 'q2ftiqg3',
  someFailed: 'q4brp6qb',
  failedCount: 'q1zo8khz',
  cannotDownload: 'qccv7kgo',
  storageFull: 'q2tjkmzu',
  freeSpace: 'q2zz6l25',
  freeSpaceForTitles: 'q1hmd42x',
  lowBattery: 'q7hjyrmk',
  mayStop: 'qp0eo5jd',
  downloadAnyway: 'q29m3rlm',
  removeTitle: 'qd26ln0j',
  removeBody: 'qe7fms8s',
  remove: 'qg3pus9d',
  close: 'q87vmvum',
  gradeTitle: 'qi22bitm',
  gradeBody: 'q503ayzf',
  best: 'q36vlqqj',
  good: 'qad14ovs',
  smallest: 'q31rj0mf',
  rememberGrade: 'qfxrfrl3',
  savedGrade: 'qisjvg0h',
  cancel: 'q6mclsnh',
  offline: 'qtxd7sxc',
  retry: 'qeco3vup',
  back: 'qdeqd43k',
  downloads: 'q6cuecfq',
  inProgress: 'qj8pi3op',
  onDevice: 'q5qwa6bz',
  none: 'qa1ogr2t',
  noneBody: 'qv56idd1',
  untitled: 'qj6a1sug',
  play: 'q4tyu127',
  pause: 'q465xj4l',
  resume: 'q91ywr5l',
  delete: 'qaz3nlfw',
  waitsForLine: 'q6fz5ikv',
} as const;

export const STATUS_COPY: Readonly<Record<StashStatus, string>> = {
  queued: 'qhkah4yc',
  downloading: 'q6j2lv8q',
  paused: 'q3amjjcc',
  completed: 'qeoj746t',
  failed: 'q4atpdvc',
  canceled: 'qdpu30z9',
};

/** What the button of a title says, beside the share of a copy. */
export const STASH_BUTTON_CAPTIONS: readonly string[] = [
  STASH_COPY.download,
  STASH_COPY.preparing,
  STATUS_COPY.queued,
  STATUS_COPY.paused,
  STATUS_COPY.completed,
  STATUS_COPY.failed,
];

const CHECK_CONNECTION = 'q6jnkowr';

/** What a viewer reads of a fault; every other one gets the general text. */
export const FAULT_COPY: Readonly<Partial<Record<NonNullable<StashItem['errorCode']>, string>>> = {
  'http-auth': 'q20nd9tb',
  'http-not-found': 'qculbrhy',
  network: CHECK_CONNECTION,
  timeout: CHECK_CONNECTION,
  tls: CHECK_CONNECTION,
  interrupted: CHECK_CONNECTION,
  'storage-full': STASH_COPY.storageFull,
  'file-write': 'q5y7y69z',
  encrypted: STASH_COPY.cannotDownload,
  endless: STASH_COPY.cannotDownload,
  lost: 'qonovgl8',
};
export const OTHER_FAULT = 'qaq0i4dn';

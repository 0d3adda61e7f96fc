import type { PickMenu } from './picks.types';

/** The menu of a film without any choice. */
export const NO_PICKS: PickMenu = {
  live: false,
  voices: [],
  voice: null,
  voiceDefault: null,
  scripts: [],
  script: 'off',
  scriptDefault: null,
  scriptBlocked: null,
  grades: [],
  grade: null,
  autoScreenRange: null,
  gradeLock: null,
  hdrOffered: false,
  rate: 1,
};

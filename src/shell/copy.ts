/** The rows of the side rail, top to bottom. */
export const RAIL_COPY = {
  hub: 'q2c5ug0r',
  pins: 'q79s3gqv',
  stations: 'qgdsqbmz',
  reels: 'qd7azl8h',
  glimpses: 'q1qoyv97',
  prefs: 'q4byyl7v',
  devlogs: 'qdkjrdqg',
  find: 'q20dht1a',
  findFilters: 'q4w5dhbu',
  /** Takes `version`. */
  version: 'q1xeg41z',
} as const;

/** The question before the application is left. */
export const LEAVE_COPY = { title: 'q45ag2z8', approve: 'qfpilfan', abort: 'qg04bcqo' } as const;

/** What the screen says once the application has been left. */
export const LEFT_COPY = 'q8c4mqxm';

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
} as const;

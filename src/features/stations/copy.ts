/** Words that several pages of live channels share. */
export const STATION_WORDS = {
  noListings: 'qfoeb8kl',
  today: 'q7c7jdqm',
  yesterday: 'q3y4d1fi',
  all: 'q5dy9nes',
} as const;

/** The texts of the television pages of live channels. */
export const TV_TEXT = {
  tabStations: 'q2xkd5c2',
  tabListings: 'qhz11qix',
  tabSports: 'q2v0ngva',
  allStations: 'q11u8t8e',
  categories: 'qh6wjq0a',
  pickDefault: 'qg4jk3y6',
  makeDefault: 'qhsfsvp1',
  dropDefault: 'qiuvis0x',
  sortAsc: 'qhr1c5zn',
  sortDesc: 'qh38mptv',
  stationsFault: 'q8sy0joh',
  noStations: 'qhy8uchk',
  categoryFault: 'qhhaq115',
  categoryEmpty: 'qc332ejc',
  category: 'qdfzg2rg',
  showEmpty: 'qbbqpc9l',
  hideEmpty: 'q873zait',
  listingsFault: 'qtsgm8va',
  noListings: 'q4bojghk',
  stationFallback: 'q8vfdg6f',
  seeReruns: 'q20xicbp',
  noRerunStations: 'qjm9t3z3',
  rerunsFault: 'qyj3utqj',
  newestFirst: 'qancdhkm',
  oldestFirst: 'qbcfkp6c',
  rerunCount: 'q5att909',
  noReruns: 'qik1cn8g',
  live: 'qgdsqbmz',
  retry: 'qhp6k781',
  pin: 'qamzmf7k',
  unpin: 'q8bppes8',
} as const;

export const DIAL_TEXT = {
  now: 'qgprdysc',
  minutesLeft: 'qci0wobl',
  rerun: 'q9k5qy54',
  fromTop: 'qf9efieu',
} as const;

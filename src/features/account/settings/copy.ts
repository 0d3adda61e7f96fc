import type { PickKind } from '@/features/viewers/picks';
import type { IconName } from '@/kit';

export const PREF_COPY = {
  settings: 'q4byyl7v',
  find: 'q979tcv7',
  noMatch: 'qg5a61ci',
  clearFind: 'q76189fo',
  back: 'qdeqd43k',
  on: 'qee0kyl6',
  off: 'q56tgolq',
  seconds: 'q81x48wq',
  h12: 'q3yx7ryb',
  h24: 'q6t5tcyd',
  none: 'qioxqxac',
  automatic: 'q3ehtphm',
  currentTime: 'qb2gzeod',
  deviceDefault: 'qc2w27t4',
  categories: 'qh6wjq0a',
  picksCount: 'qhbi9zds',
  showAll: 'q87il2io',
  picksHint: 'qbbg4kq3',
  findCategories: 'qildk4rg',
  headAudio: 'qelgtfuk',
  headSubtitles: 'q8whbn5v',
  headClock: 'qdgkfl5e',
  headSignin: 'qav84ytj',
  headStart: 'qa9ylez8',
  headListings: 'q25nxtzo',
  headReset: 'qjvxsx7i',
  categoriesShown: 'qcrzejn8',
  seekHint: 'qermlkeq',
  lower: 'q7aw3yea',
  raise: 'qbz9zny5',
  launchHint: 'q3kwo8er',
  launchFallback: 'q8vfdg6f',
  launchClear: 'qgc8qdqk',
  nodHint: 'qfxfc10o',
  filterHint: 'q7cx1u0j',
  saveLoginHint: 'q1pmh8pt',
  rememberHint: 'qals9h80',
  resetTitle: 'q3l3bq3u',
  resetMessage: 'qce8uk65',
  resetApprove: 'q37rt9gd',
  clearTitle: 'qhvwbae8',
  clearMessage: 'qbo218cq',
  clearApprove: 'qgc8qdqk',
  signout: 'qkjv0fma',
  signoutForgets: 'qxa4iyhv',
  signoutTitle: 'q832ga1s',
} as const;

export interface PrefRow {
  id: PrefRowId;
  labelKey: string;
  noteKey?: string;
  icon?: IconName;
}

export interface PrefGroup {
  id: PrefGroupId;
  titleKey: string;
  introKey: string;
  icon: IconName;
  rows: readonly PrefRow[];
}

export type PrefGroupId = 'playback' | 'audio' | 'content' | 'app' | 'account' | 'diagnostics';

export type PrefRowId =
  | 'seekStep'
  | 'rollOn'
  | 'nodCheck'
  | 'launchStation'
  | 'scriptLanguage'
  | 'scriptSize'
  | 'voiceLanguage'
  | 'voiceFilter'
  | 'voiceFilterLanguage'
  | 'reelPicks'
  | 'sagaPicks'
  | 'eventPicks'
  | 'stationPicks'
  | 'hubPage'
  | 'pinsPage'
  | 'stationCategory'
  | 'listingsText'
  | 'uiLanguage'
  | 'timeFormat'
  | 'autoTimeZone'
  | 'timeZone'
  | 'saveLogin'
  | 'rememberLastViewer'
  | 'devices'
  | 'recruit'
  | 'reset'
  | 'clearData'
  | 'signout'
  | 'connectionCheck';

export const PICK_ROWS: Record<PickKind, PrefRowId> = {
  reels: 'reelPicks',
  sagas: 'sagaPicks',
  events: 'eventPicks',
  stations: 'stationPicks',
};

/** Everything that can be set, in the order in which it is shown. */
export const PREF_GROUPS: readonly PrefGroup[] = [
  {
    id: 'playback',
    titleKey: 'q21728vo',
    introKey: 'q8zl6tpi',
    icon: 'play',
    rows: [
      { id: 'seekStep', labelKey: 'q42jpd80', icon: 'refresh' },
      { id: 'rollOn', labelKey: 'qfmwnt63', noteKey: 'q54gknui', icon: 'play' },
      { id: 'nodCheck', labelKey: 'qcyqjo6h', icon: 'bell' },
      { id: 'launchStation', labelKey: 'qb2xh0bx', icon: 'display' },
    ],
  },
  {
    id: 'audio',
    titleKey: 'qastspx3',
    introKey: 'q7g75wdl',
    icon: 'sparkles',
    rows: [
      { id: 'scriptLanguage', labelKey: 'qjzc7tl0', noteKey: 'q9h3f66s' },
      { id: 'scriptSize', labelKey: 'q251mmhv', noteKey: 'qhr327kw' },
      { id: 'voiceLanguage', labelKey: 'q7lc3f1g', noteKey: 'qj8l1gc3' },
      { id: 'voiceFilter', labelKey: 'qeyopadv' },
      { id: 'voiceFilterLanguage', labelKey: 'q86vnald', noteKey: 'qaujzcjd' },
    ],
  },
  {
    id: 'content',
    titleKey: 'q1ewewb4',
    introKey: 'qclhwun9',
    icon: 'sliders',
    rows: [
      { id: 'reelPicks', labelKey: 'qhc93mc8', noteKey: 'q9i1qbs8' },
      { id: 'sagaPicks', labelKey: 'q56naq9l', noteKey: 'q1r0a932' },
      { id: 'eventPicks', labelKey: 'q2v0ngva', noteKey: 'q9in7k2j' },
      { id: 'stationPicks', labelKey: 'q8ggw1c6', noteKey: 'q1vrrzhp' },
      { id: 'hubPage', labelKey: 'qbonw9ij', noteKey: 'q384rv6r' },
      { id: 'pinsPage', labelKey: 'qch6gooh', noteKey: 'qb8adlkh' },
      { id: 'stationCategory', labelKey: 'q7vusp4w', noteKey: 'q16gpxm4' },
      { id: 'listingsText', labelKey: 'q7zaruui', noteKey: 'qgbbc0bt' },
    ],
  },
  {
    id: 'app',
    titleKey: 'q3mm3fv7',
    introKey: 'q95skxlx',
    icon: 'gear',
    rows: [
      { id: 'uiLanguage', labelKey: 'q6kew4ah', noteKey: 'q15srkbc', icon: 'list' },
      { id: 'timeFormat', labelKey: 'qgy5bnc4', noteKey: 'qh92jbpa' },
      { id: 'autoTimeZone', labelKey: 'qcv9xm0d', noteKey: 'q1rgqfnx' },
      { id: 'timeZone', labelKey: 'q8mijgzi' },
      { id: 'saveLogin', labelKey: 'q40aiszs', icon: 'logout' },
      { id: 'rememberLastViewer', labelKey: 'qg7m2arg', icon: 'person' },
    ],
  },
  {
    id: 'account',
    titleKey: 'qhr2iio3',
    introKey: 'qcxxx0bi',
    icon: 'person',
    rows: [
      { id: 'devices', labelKey: 'q2e9ggwg', noteKey: 'q7bnw4eo' },
      { id: 'recruit', labelKey: 'q23yb4q1' },
      { id: 'reset', labelKey: 'qfq05l6d', noteKey: 'q9czjeio', icon: 'refresh' },
      { id: 'clearData', labelKey: 'qdj6cyjp', noteKey: 'qi7hz7s1', icon: 'trash' },
      { id: 'signout', labelKey: PREF_COPY.signout, noteKey: 'q8c71176' },
    ],
  },
  {
    id: 'diagnostics',
    titleKey: 'q7ww0kkv',
    introKey: 'qijzn2ah',
    icon: 'speed',
    rows: [{ id: 'connectionCheck', labelKey: 'qadv838m' }],
  },
];

/** Start pages and the favourites' filters by their stored values. */
const START_PAGES: Record<string, string> = {
  home: 'q2c5ug0r',
  zv8agmhg8n: 'qhc93mc8',
  zvu21ay2qk: 'q56naq9l',
  zvhnl7aag7: 'q1qb36jr',
  zvn5y9fkcg: 'qj4q2mjh',
  zvrdf3ufoe: 'q8ggw1c6',
  zvirwsm9mb: 'qhz11qix',
  myList: 'q79s3gqv',
  recent: 'qg3ybp28',
  allMyList: 'q5dy9nes',
  zvcwrc3e0z: 'q3mt5vgd',
  zvd0wjmogz: 'qcds0pk4',
  zvyoofqfrt: 'qdxot00v',
  zvpgpzp6nr: 'q852q9ss',
  zv97pvsm3l: 'qfs9vgah',
  zv3d6bukrb: 'qa7juok6',
  zvcds1bghk: 'q56naq9l',
  zvrnm3m9ff: 'qhz11qix',
  channels: 'q2xkd5c2',
};

/** A value that nobody knows stands for itself. */
export function startPageLabel(value: string, t: (key: string) => string): string {
  return Object.hasOwn(START_PAGES, value) ? t(START_PAGES[value] as string) : value;
}

export const TRACK_ROW_COPY = {
  voiceLanguage: 'q7lc3f1g',
  scriptLanguage: 'qjzc7tl0',
  scriptSize: 'q251mmhv',
  anyVoice: 'q63i0b3v',
  noScript: 'q56tgolq',
} as const;

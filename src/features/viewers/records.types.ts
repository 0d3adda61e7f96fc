export type ViewerKind = 'junior' | 'grown';

/** An invitation that the viewer may give away. */
export interface RecruitOffer {
  active: boolean;
  days: number;
}

/** What the service keeps for a viewer; an empty list of shelves means all of them. */
export interface ViewerSettings {
  language: string | null;
  languages: readonly string[];
  eventShelves: readonly number[];
  liveShelves: readonly number[];
  reelShelves: readonly number[];
  audioFilter: boolean;
  liveAutostart: boolean;
  recruit: RecruitOffer | null;
}

/** One of the people who share the account. */
export interface Viewer {
  number: number;
  name: string;
  kind: ViewerKind;
  /** YYYY-MM-DD as sent, unchecked. */
  born: string | null;
  emblemId: number | null;
  emblemUrl: string | null;
  settings: ViewerSettings | null;
}

export interface Emblem {
  id: number;
  url: string;
}

export interface EmblemShelf {
  id: number;
  title: string;
  /** Shelves are shown by rising weight. */
  weight: number;
  emblems: readonly Emblem[];
}

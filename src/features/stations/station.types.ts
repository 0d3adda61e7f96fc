/** One entry of a station's listings; times in milliseconds, or null where the service gives none. */
export interface Airing {
  title: string;
  about: string | null;
  still: string | null;
  startsAt: number | null;
  endsAt: number | null;
  /** Under which it can be replayed. */
  rerunId: number | null;
}

export interface Station {
  id: string;
  name: string;
  logo: string | null;
  pinned: boolean;
  /** What was on when the record was read. */
  onNow: Airing | null;
  airings: readonly Airing[];
}

/** What a station's playback needs to know of it. */
export interface PlayableStation {
  id: string;
  name: string;
  airings?: readonly Airing[];
}

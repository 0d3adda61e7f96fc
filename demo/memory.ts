/** What one viewer of an account did with films, series, channels and matches. */
export interface ViewerMemory {
  /** Position in seconds by film id. */
  reels: Map<string, Mark>;
  /** Marks by series id, then by "season:episode". */
  sagas: Map<string, Map<string, ChapterMark>>;
  stations: Map<string, number>;
  fixtures: Map<string, Mark>;
  /** Title id to the moment of pinning. */
  pins: Record<'reel' | 'saga' | 'station' | 'fixture', Map<string, number>>;
  ratings: Map<string, number>;
  /** Ids of trailers. */
  seen: Set<number>;
}

export interface Mark {
  seconds: number;
  watched: boolean;
  /** Epoch seconds. */
  at: number;
}

export interface ChapterMark extends Mark {
  season: number;
  episode: number;
}

export function freshMemory(): ViewerMemory {
  return {
    reels: new Map(),
    sagas: new Map(),
    stations: new Map(),
    fixtures: new Map(),
    pins: { reel: new Map(), saga: new Map(), station: new Map(), fixture: new Map() },
    ratings: new Map(),
    seen: new Set(),
  };
}

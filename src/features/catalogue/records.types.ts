/** In the service's words: an arc is a season there, and a chapter an episode. */
export interface PlayMark {
  seconds: number | null;
  watched: boolean | null;
  seemsWatched: boolean | null;
  season: number | null;
  episode: number | null;
}

/** The position that a card shows. */
export interface Playhead {
  season: number | null;
  episode: number | null;
  seconds: number | null;
  watched: boolean;
  seemsWatched: boolean;
}

export interface SagaTally {
  watched: number;
  total: number | null;
  status: 'watched' | 'partial' | null;
  hasRuntimes: boolean;
}

export interface ArcTally {
  arc: number;
  watched: number;
  total: number;
}

export type CardKind = 'reel' | 'saga' | 'station' | 'fixture';

export interface CardBase {
  id: string;
  title: string;
  /** Upright art. */
  art: string | null;
  wideArt: string | null;
  pinned: boolean;
}

export interface CardAbout {
  year: number | null;
  plot: string | null;
  genres: string | null;
}

export interface CardFacts {
  /** The age rating. */
  rating: string | null;
  score: string | null;
  votes: string | null;
  arcs: number;
  recentArc?: ArcTally | null;
}

export interface ReelCard extends CardBase, CardAbout {
  kind: 'reel';
  lastWatchedAt: number | null;
  runtimeSeconds: number | null;
  playhead: Playhead | null;
  progress: number | null;
  facts?: CardFacts;
}

export interface SagaCard extends CardBase, CardAbout {
  kind: 'saga';
  lastWatchedAt: number | null;
  playhead: Playhead | null;
  tally: SagaTally;
  facts?: CardFacts;
}

export interface StationCard extends CardBase {
  kind: 'station';
  lastWatchedAt: number | null;
}

export interface FixtureCard extends CardBase {
  kind: 'fixture';
  lastWatchedAt: number | null;
  startsAt: string | null;
  categoryName: string | null;
  durationSeconds: number | null;
  playhead: Playhead | null;
  progress: number | null;
}

/** A card of any list. */
export type CatalogueCard = ReelCard | SagaCard | StationCard | FixtureCard;

export interface CatalogueCategory {
  id: number;
  index: number | null;
  name: string;
  logo: string | null;
  banner: string | null;
  isGenre: boolean;
}

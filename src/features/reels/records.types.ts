export type ReelKind = 'reel' | 'saga';

/** -1 dislike, 0 like, 1 love. */
export type Rating = -1 | 0 | 1;

export interface DetailFacts {
  year: number | null;
  plot: string | null;
  /** One text, several genres separated by commas. */
  genres: string | null;
  cast: string | null;
  director: string | null;
  writer: string | null;
  creator: string | null;
  company: string | null;
  network: string | null;
  /** The age rating. */
  mppa: string | null;
  runtime: string | null;
  score: string | null;
  votes: string | null;
  posterUrl: string | null;
  bannerUrl: string | null;
  fanartUrl: string | null;
}

interface TitleDetail {
  id: string;
  title: string;
  type: string | null;
  facts: DetailFacts;
  previewId: number | null;
  pinned: boolean;
  languages: string[];
  rating: Rating | null;
}

export interface ReelDetail extends TitleDetail {
  kind: 'reel';
  resume: { seconds: number; watched: boolean } | null;
  /** 0 to 1. */
  progress: number | null;
  durationSeconds: number | null;
}

export interface Chapter {
  /** The season and the number, such as "2:5". */
  id: string;
  arc: number;
  number: number;
  title: string;
  plot: string | null;
  durationSeconds: number | null;
  released: string | null;
  stillUrl: string | null;
}

export interface Arc {
  number: number;
  chapters: Chapter[];
}

export interface ChapterMark {
  arc: number;
  chapter: number;
  seconds: number;
  watched: boolean;
  /** The service infers that it was watched. */
  seemsWatched: boolean;
}

export type WatchState = 'watched' | 'partial';

export interface SagaDetail extends TitleDetail {
  kind: 'saga';
  arcNumbers: number[];
  arcs: Arc[];
  recent: ChapterMark | null;
  marks: Record<string, ChapterMark>;
  watchedChapters: number;
  totalChapters: number | null;
  watchState: WatchState | null;
}

export type TitleRecord = ReelDetail | SagaDetail;

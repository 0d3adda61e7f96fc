import { z } from 'zod';
import {
  type ArcTally,
  type Playhead,
  type PlayMark,
  playheadOf,
  recentArcTally,
  type SagaDigest,
  type SagaTally,
  stampUnder,
  tallySaga,
  watchShare,
} from './play-tallies';
import { runtimeToSeconds } from './runtime-text';

export const HUB_ROUTES = {
  pinReel: 'zea37461ti',
  pinSaga: 'zep1qpcdfn',
  pinStation: 'zetxuiu11n',
  pinFixture: 'zeemp8jzh5',
  reelCategories: 'zenz0hf24b',
  reelsInCategory: 'zed2x4owk9',
  sagaCategories: 'zegxzzgw8v',
  sagasInCategory: 'zejtlq5g50',
} as const;

export const HUB_FIELDS = {
  imdbId: 'zk5o3vtq4n',
  pinned: 'zke4mtubdn',
  lastWatchedAt: 'zkfcytukyq',
  seemsWatched: 'zkm2oo6u1e',
  season: 'zk7hl39tt7',
  episode: 'zkzrnl2wya',
  genres: 'zk0uqsj32t',
  logoUrl: 'zktfhc8upm',
  bannerUrl: 'zkyyq6zofd',
  isGenre: 'zk6rxlqh6l',
  seasons: 'zkilp75brr',
  perSeason: 'zkbxnyquuj',
} as const;

const text = z.string().nullish();
const number = z.number().nullish();
const flag = z.boolean().nullish();
const either = z.union([z.string(), z.number()]).nullish();

const MarkWire = z.looseObject({
  seconds: number,
  watched: flag,
  [HUB_FIELDS.seemsWatched]: flag,
  [HUB_FIELDS.season]: number,
  [HUB_FIELDS.episode]: number,
  [HUB_FIELDS.lastWatchedAt]: either,
});

const MetaWire = z.looseObject({
  poster: text,
  banner: text,
  fanart: text,
  year: number,
  plot: text,
  runtime: text,
  mppa: text,
  rank: either,
  votes: either,
  [HUB_FIELDS.genres]: text,
  [HUB_FIELDS.perSeason]: z.array(number).nullish(),
});

const titleRow = {
  [HUB_FIELDS.pinned]: flag,
  [HUB_FIELDS.lastWatchedAt]: either,
  [HUB_FIELDS.imdbId]: text,
  title: text,
  meta: MetaWire.nullish(),
};

export const ReelWire = z.looseObject({
  ...titleRow,
  history: z.looseObject({ [HUB_FIELDS.lastWatchedAt]: either, data: MarkWire.nullish() }).nullish(),
});

export const SagaWire = z.looseObject({
  ...titleRow,
  [HUB_FIELDS.seasons]: z
    .array(
      z
        .looseObject({
          episodes: z
            .array(
              z.looseObject({ [HUB_FIELDS.season]: number, [HUB_FIELDS.episode]: number, duration: number }).nullish(),
            )
            .nullish(),
        })
        .nullish(),
    )
    .nullish(),
  history: z
    .looseObject({
      [HUB_FIELDS.lastWatchedAt]: either,
      recent: MarkWire.nullish(),
      data: z.union([z.record(z.string(), MarkWire.nullish()), MarkWire]).nullish(),
    })
    .nullish(),
});

export const CategoryWire = z.looseObject({
  id: number,
  index: number,
  name: text,
  [HUB_FIELDS.isGenre]: flag,
  [HUB_FIELDS.logoUrl]: text,
  [HUB_FIELDS.bannerUrl]: text,
});

type Mark = z.infer<typeof MarkWire>;
type Meta = z.infer<typeof MetaWire>;
type ReelRow = z.infer<typeof ReelWire>;
type SagaRow = z.infer<typeof SagaWire>;
type CategoryRow = z.infer<typeof CategoryWire>;

export type CardKind = 'reel' | 'saga' | 'station' | 'fixture';

interface CardBase {
  id: string;
  title: string;
  /** Upright art. */
  art: string | null;
  wideArt: string | null;
  pinned: boolean;
}

interface CardAbout {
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

export function readPlayMark(mark: Mark | null | undefined): PlayMark | null {
  if (!mark) return null;
  return {
    seconds: mark.seconds ?? null,
    watched: mark.watched ?? null,
    seemsWatched: mark[HUB_FIELDS.seemsWatched] ?? null,
    season: mark[HUB_FIELDS.season] ?? null,
    episode: mark[HUB_FIELDS.episode] ?? null,
  };
}

function readBase(row: ReelRow | SagaRow): CardBase | null {
  const id = row[HUB_FIELDS.imdbId]?.trim();
  if (!id) return null;
  const meta = row.meta;
  return {
    id,
    title: row.title ?? '',
    art: meta?.poster ?? meta?.banner ?? null,
    wideArt: meta?.fanart ?? meta?.banner ?? meta?.poster ?? null,
    pinned: row[HUB_FIELDS.pinned] ?? false,
  };
}

function readAbout(meta: Meta | null | undefined): CardAbout {
  return { year: meta?.year ?? null, plot: meta?.plot ?? null, genres: meta?.[HUB_FIELDS.genres] ?? null };
}

function readFacts(meta: Meta | null | undefined, arcs: number): CardFacts {
  const words = (value: string | number | null | undefined) => (value == null ? null : `${value}`);
  return { rating: meta?.mppa ?? null, score: words(meta?.rank), votes: words(meta?.votes), arcs };
}

/** A saga's marks lie in a map by chapter, or "data" is a single mark. */
function sagaHistory(row: SagaRow): { latest: Mark | null; marks: PlayMark[] } {
  const { data, recent } = row.history ?? {};
  const isMap = !!data && Object.values(data).every((value) => value == null || typeof value === 'object');
  const marks = isMap ? Object.values(data).map((mark) => readPlayMark(mark as Mark | null)) : [];
  return {
    latest: recent ?? (data && !isMap ? (data as Mark) : null),
    marks: marks.filter((mark) => mark !== null),
  };
}

function sagaDigest(row: SagaRow): SagaDigest & { latestAt: Mark | null } {
  const { latest, marks } = sagaHistory(row);
  const episodes = (row[HUB_FIELDS.seasons] ?? []).flatMap((season) =>
    (season?.episodes ?? []).flatMap((entry) =>
      entry
        ? {
            season: entry[HUB_FIELDS.season] ?? null,
            episode: entry[HUB_FIELDS.episode] ?? null,
            minutes: entry.duration ?? null,
          }
        : [],
    ),
  );
  const perSeason = (row.meta?.[HUB_FIELDS.perSeason] ?? []).filter((count) => count != null);
  return { latest: readPlayMark(latest), latestAt: latest, marks, episodes, perSeason };
}

export function readShelfReel(row: ReelRow): ReelCard | null {
  const base = readBase(row);
  if (!base) return null;
  const playhead = playheadOf(readPlayMark(row.history?.data));
  const runtimeSeconds = runtimeToSeconds(row.meta?.runtime);
  return {
    kind: 'reel',
    ...base,
    ...readAbout(row.meta),
    lastWatchedAt: stampUnder(HUB_FIELDS.lastWatchedAt, [row, row.history, row.history?.data]),
    runtimeSeconds,
    playhead,
    progress: playhead?.watched ? 1 : watchShare(playhead?.seconds, runtimeSeconds),
    facts: readFacts(row.meta, 0),
  };
}

export function readShelfSaga(row: SagaRow): SagaCard | null {
  const base = readBase(row);
  if (!base) return null;
  const digest = sagaDigest(row);
  const arcs = row[HUB_FIELDS.seasons]?.length || (row.meta?.[HUB_FIELDS.perSeason]?.length ?? 0);
  return {
    kind: 'saga',
    ...base,
    ...readAbout(row.meta),
    lastWatchedAt: stampUnder(HUB_FIELDS.lastWatchedAt, [row, row.history, digest.latestAt]),
    playhead: playheadOf(digest.latest),
    tally: tallySaga(digest),
    facts: { ...readFacts(row.meta, arcs), recentArc: recentArcTally(digest) },
  };
}

export function readCategory(row: CategoryRow): CatalogueCategory | null {
  if (row.id == null) return null;
  return {
    id: row.id,
    index: row.index ?? null,
    name: row.name ?? '',
    logo: row[HUB_FIELDS.logoUrl] ?? null,
    banner: row[HUB_FIELDS.bannerUrl] ?? null,
    isGenre: row[HUB_FIELDS.isGenre] ?? false,
  };
}

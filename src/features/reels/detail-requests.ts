import { endpointFor, type WireAgent } from '@/foundation';
import { REELS_ROUTES, ReelDetailWire, readReelDetail, readSagaDetail, SagaDetailWire } from './detail-wire';
import type { Rating, ReelDetail, SagaDetail } from './records.types';

const wholeSeconds = (seconds: number) => Math.max(0, Math.floor(seconds));

/** Ids may be written differently by the service: without a match the first row counts. */
function rowOf<T extends { id: string }>(rows: readonly T[], id: string): T | null {
  return rows.find((row) => row.id === id) ?? rows[0] ?? null;
}

export async function fetchReelDetail(agent: WireAgent, id: string): Promise<ReelDetail | null> {
  const route = endpointFor(REELS_ROUTES.reelsByIds, encodeURIComponent(id));
  return rowOf(await agent.pullRows({ route, wire: ReelDetailWire, into: readReelDetail }), id);
}

export async function fetchSagaDetail(agent: WireAgent, id: string): Promise<SagaDetail | null> {
  const route = endpointFor(REELS_ROUTES.sagasByIds, encodeURIComponent(id));
  return rowOf(await agent.pullRows({ route, revision: 'V2', wire: SagaDetailWire, into: readSagaDetail }), id);
}

/** Null clears the rating. */
export async function setRating(agent: WireAgent, id: string, rating: Rating | null): Promise<void> {
  const route = endpointFor(REELS_ROUTES.rating, encodeURIComponent(id));
  await agent.pushItem(rating === null ? { route, method: 'DELETE' } : { route, method: 'POST', body: { rating } });
}

export async function saveReelPosition(agent: WireAgent, id: string, seconds: number): Promise<void> {
  const route = endpointFor(REELS_ROUTES.reelPosition, encodeURIComponent(id), wholeSeconds(seconds));
  await agent.pushItem({ route, method: 'PUT' });
}

interface ChapterPosition {
  arc: number;
  chapter: number;
  seconds: number;
  finished: boolean;
}

export async function saveChapterPosition(
  agent: WireAgent,
  id: string,
  { arc, chapter, seconds, finished }: ChapterPosition,
): Promise<void> {
  const route = endpointFor(
    REELS_ROUTES.chapterPosition,
    encodeURIComponent(id),
    arc,
    chapter,
    wholeSeconds(seconds),
    finished ? 1 : 0,
  );
  await agent.pushItem({ route, method: 'PUT' });
}

export async function markArcWatched(agent: WireAgent, id: string, arc: number, watched: boolean): Promise<void> {
  const route = endpointFor(REELS_ROUTES.arcMark, encodeURIComponent(id), arc, watched ? 1 : 0);
  await agent.pushItem({ route, method: 'PUT' });
}

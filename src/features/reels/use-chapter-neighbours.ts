import { useCallback, useMemo } from 'react';
import { useTexts } from '@/foundation';
import type { Showing } from '@/player/engine/showing.types';
import { type ChapterNeighbours, chapterNeighbours, type SubtitleOf } from './chapter-neighbours';
import { NEIGHBOUR_TAG } from './copy';
import { useSagaDetail } from './state';

/** What the player offers before and after a chapter. */
export function useChapterNeighbours(showing: Showing, subtitleOf: SubtitleOf): ChapterNeighbours | null {
  const t = useTexts();
  const { data } = useSagaDetail(showing.kind === 'chapter' ? `${showing.sagaId}` : null);
  const label = useCallback(
    (one: Showing) => (one.kind === 'chapter' ? t(NEIGHBOUR_TAG, { arc: one.arc, chapter: one.chapter }) : one.title),
    [t],
  );
  const id = data?.id;
  const arcs = data?.arcs;
  return useMemo(
    () => (id && arcs ? chapterNeighbours({ id, arcs }, showing, subtitleOf, label) : null),
    [id, arcs, showing, subtitleOf, label],
  );
}

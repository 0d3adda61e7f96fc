import type { Translate } from './play-labels';
import type { Arc, Chapter, SagaDetail } from './records.types';
import { isChapterDone } from './saga-marks';
import { isArcWatched } from './tv-layout';

export const SAGA_LINE_TEXT = { oneArc: 'qaj43usl', arcs: 'qbolkm06' } as const;

/** Whether focus on an arc's pill selects that arc; not before focus has landed on its target. */
export function arcFocusPreviews(previewsOn: boolean, hasTarget: boolean): boolean {
  return previewsOn || !hasTarget;
}

/** What holding an arc's pill marks. */
export function arcHold(saga: SagaDetail, arc: Arc): { arc: number; watched: boolean } {
  return { arc: arc.number, watched: !isArcWatched(saga, arc) };
}

export function chapterHold(saga: SagaDetail, chapter: Chapter): { chapter: Chapter; watched: boolean } {
  return { chapter, watched: !isChapterDone(saga, chapter) };
}

export function landingPrefersFocus(settled: boolean, previewsOn: boolean, isTarget: boolean): boolean {
  return settled && !previewsOn && isTarget;
}

export function sagaYearArcsLine(saga: SagaDetail, t: Translate): string | null {
  const count = saga.arcs.length || saga.arcNumbers.length;
  const parts = [
    saga.facts.year === null ? null : `${saga.facts.year}`,
    count === 0 ? null : count === 1 ? t(SAGA_LINE_TEXT.oneArc) : t(SAGA_LINE_TEXT.arcs, { count }),
  ].filter((part) => part !== null);
  return parts.length > 0 ? parts.join('  ·  ') : null;
}

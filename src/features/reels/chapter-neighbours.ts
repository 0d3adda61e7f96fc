import type { ChapterShowing, Showing } from '@/player/engine/showing.types';
import type { Chapter, SagaDetail } from './records.types';
import { EXTRAS_ARC, orderedChapters } from './saga-marks';

export type SubtitleOf = (chapter: Chapter) => string | null;
type SagaChapters = Pick<SagaDetail, 'id' | 'arcs'>;

export interface ChapterNeighbours {
  prev: ChapterShowing | null;
  next: ChapterShowing | null;
  /** The words on a neighbour's button. */
  label: (showing: Showing) => string;
}

export function adjacentChapter(saga: SagaChapters, arc: number, number: number, step: -1 | 1): Chapter | null {
  const chapters = orderedChapters(saga).filter((chapter) => (chapter.arc === EXTRAS_ARC) === (arc === EXTRAS_ARC));
  const place = chapters.findIndex((chapter) => chapter.arc === arc && chapter.number === number);
  return place < 0 ? null : (chapters[place + step] ?? null);
}

/** A neighbour starts from its beginning. */
export function neighbourShowing(showing: ChapterShowing, chapter: Chapter, subtitleOf: SubtitleOf): ChapterShowing {
  return {
    kind: 'chapter',
    sagaId: showing.sagaId,
    title: showing.title,
    backdropUrl: showing.backdropUrl,
    arc: chapter.arc,
    chapter: chapter.number,
    subtitle: subtitleOf(chapter),
  };
}

export function chapterNeighbours(
  saga: SagaChapters | null | undefined,
  showing: Showing,
  subtitleOf: SubtitleOf,
  label: ChapterNeighbours['label'],
): ChapterNeighbours | null {
  if (showing.kind !== 'chapter' || !saga || saga.id !== `${showing.sagaId}`) return null;
  const beside = (step: -1 | 1) => {
    const chapter = adjacentChapter(saga, showing.arc, showing.chapter, step);
    return chapter && neighbourShowing(showing, chapter, subtitleOf);
  };
  const prev = beside(-1);
  const next = beside(1);
  return prev || next ? { prev, next, label } : null;
}

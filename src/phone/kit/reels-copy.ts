import { runtimeToSeconds } from '@/features/hub/runtime-text';
import type { Translate } from '@/features/reels/play-labels';
import { numberedChapterTitle, releaseDateOf } from '@/features/reels/play-labels';
import type { Chapter, DetailFacts, ReelDetail, SagaDetail } from '@/features/reels/records.types';
import { findChapter, isChapterDone, orderedChapters } from '@/features/reels/saga-marks';
import { cleanLabel, scoreFacts, scoreLine } from '@/foundation';
import { coverHeight } from '@/kit/palette/art-geometry';
import { COPY } from './copy';
import { gridTileWidth } from './grid-tile-width';

/** The picture at the top of a film's or a series' page. */
export const HERO_HEIGHT = 280;
export const SHELF_CARD = { width: 134, height: 202 } as const;
export const CHAPTER_THUMB = { width: 128, height: 72 } as const;
export const CHAPTER_TRACK_ALPHA = 0.3;
export const GRID = { columns: 3, gap: 4, sidePad: 12 } as const;
/** The end of a rail while its next page loads. */
export const RAIL_MORE_CELL = 64;

type DateLabel = (date: Date) => string;

export function gridCard(windowWidth: number): { width: number; height: number } {
  const width = gridTileWidth(windowWidth, GRID.sidePad, GRID.gap, GRID.columns);
  return { width, height: coverHeight(width) };
}

/** A film's length, which the service gives in minutes, as a duration such as "PT1H18M" or in words. */
export function runtimeLabel(runtime: string | null | undefined): string | null {
  const text = cleanLabel(runtime);
  if (!text || !/^(\d+|PT.+)$/i.test(text)) return text;
  const minutes = Math.round((runtimeToSeconds(text) ?? 0) / 60);
  if (minutes === 0) return null;
  const hours = Math.floor(minutes / 60);
  const rest = minutes % 60;
  if (hours === 0) return `${rest}m`;
  return rest > 0 ? `${hours}h ${rest}m` : `${hours}h`;
}

/** A chapter's length. */
export function lengthLabel(seconds: number | null | undefined): string | null {
  const minutes = Math.round(Math.max(0, seconds ?? 0) / 60);
  if (minutes === 0) return null;
  const hours = Math.floor(minutes / 60);
  const rest = minutes % 60;
  return hours > 0 ? `${hours}h ${String(rest).padStart(2, '0')}m` : `${rest}m`;
}

export function joinMeta(parts: readonly (string | null | undefined)[]): string | null {
  return parts.filter(Boolean).join(' • ') || null;
}

export function arcCountLabel(saga: Pick<SagaDetail, 'arcs' | 'arcNumbers'>, translate: Translate): string | null {
  const count = saga.arcs.length || saga.arcNumbers.length;
  if (count === 0) return null;
  return count === 1 ? translate(COPY.oneArc) : translate(COPY.arcs, { count });
}

const yearLabel = ({ year }: DetailFacts) => (year ? String(year) : null);

export function reelMetaLine({ facts }: Pick<ReelDetail, 'facts'>, languages: string | null): string | null {
  return joinMeta([yearLabel(facts), runtimeLabel(facts.runtime), languages]);
}

export function sagaMetaLine(
  saga: Pick<SagaDetail, 'facts' | 'arcs' | 'arcNumbers'>,
  languages: string | null,
  translate: Translate,
): string | null {
  return joinMeta([yearLabel(saga.facts), arcCountLabel(saga, translate), languages]);
}

/** The score and the age rating. */
export function metaBadges(facts: DetailFacts, translate: Translate): string[] {
  const score = scoreLine(translate(COPY.imdb), scoreFacts(facts.score, facts.votes));
  return [score, cleanLabel(facts.mppa)].filter((badge) => badge !== null);
}

export function factRows(facts: DetailFacts, languages: string | null, translate: Translate) {
  const rows = (['genres', 'writer', 'director', 'cast', 'company'] as const).map((name) => ({
    label: translate(COPY[name]),
    value: cleanLabel(facts[name]),
  }));
  return [...rows, { label: translate(COPY.audio), value: languages }].filter(
    (row): row is { label: string; value: string } => Boolean(row.value),
  );
}

export const pinLabel = (pinned: boolean): string => (pinned ? COPY.unpin : COPY.pin);

const codeLine = (code: string, title: string | null | undefined) => (title ? `${code} ${title}` : code);

export function chapterSubtitle({ arc, number, title }: Chapter, translate: Translate): string {
  return codeLine(translate(COPY.chapterAt, { arc, chapter: number }), title);
}

export const chapterTitle = (chapter: Chapter, translate: Translate): string =>
  numberedChapterTitle(chapter, translate);

export function chapterMeta(chapter: Chapter, dateLabel: DateLabel): string | null {
  const released = releaseDateOf(chapter.released);
  const parts = [lengthLabel(chapter.durationSeconds), released && dateLabel(released)];
  return parts.filter(Boolean).join(', ') || null;
}

/** Under a chapter's title: how far it was watched, else how long it is. */
export function chapterCaption(
  saga: SagaDetail,
  chapter: Chapter,
  translate: Translate,
  dateLabel: DateLabel,
): string | null {
  if (isChapterDone(saga, chapter)) return translate(COPY.watched);
  const seconds = saga.marks[chapter.id]?.seconds ?? 0;
  if (seconds > 0) return translate(COPY.watchedMinutes, { minutes: Math.floor(seconds / 60) });
  return chapterMeta(chapter, dateLabel);
}

/** Over the series' picture: the chapter last watched, else the first. */
export function chapterHeroLabel(saga: SagaDetail, translate: Translate): string | null {
  const { recent } = saga;
  if (recent) {
    const code = translate(COPY.chapterAt, { arc: recent.arc, chapter: recent.chapter });
    return codeLine(code, findChapter(saga, recent.arc, recent.chapter)?.title);
  }
  const first = orderedChapters(saga)[0];
  return first ? chapterSubtitle(first, translate) : null;
}

export function arcIsWatched(saga: SagaDetail, number: number): boolean {
  const chapters = saga.arcs.find((arc) => arc.number === number)?.chapters ?? [];
  return chapters.length > 0 && chapters.every((chapter) => isChapterDone(saga, chapter));
}

export function pickedArc<Fallback>(
  saga: Pick<SagaDetail, 'arcs'>,
  picked: number | null,
  fallback: Fallback,
): number | Fallback {
  return picked !== null && saga.arcs.some((arc) => arc.number === picked) ? picked : fallback;
}

/** Whether the series' page begins with its chapters: somebody is in the middle of it. */
export function opensOnChapters(saga: SagaDetail | null | undefined, placeholder: boolean): boolean {
  return Boolean(saga) && !placeholder && (saga?.arcs.length ?? 0) > 0 && (saga?.watchedChapters ?? 0) > 0;
}

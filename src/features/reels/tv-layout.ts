import type { CatalogueCard } from '@/features/hub/list-records';
import { runtimeToSeconds } from '@/features/hub/runtime-text';
import { cleanLabel, genresLabel, scoreFacts, scoreLine } from '@/foundation';
import { TV_TEXT } from './copy';
import { backdropArt, languageList, releaseDateOf, type Translate, watchedTally } from './play-labels';
import type { Arc, Chapter, DetailFacts, Rating, SagaDetail, TitleRecord } from './records.types';
import { chaptersInOrder, isChapterDone, nextChapter, orderedChapters, sagaProgress } from './saga-marks';

export const POSTER_W = 204;
export const POSTER_H = 306;
/** The hero's share of the window height. */
export const HERO_SHARE = 0.38;
export const CHAPTER_THUMB_W = 600;
export const CHAPTER_THUMB_H = 336;
export const ROW_BORDER = 2;
export const ARC_COLUMN_WIDTH = '34%';
export const CODE_BADGE_INSET = 6;
export const PLOT_LINES = 8;
export const SAGA_TITLE = { fontSize: 57, lineHeight: 67 } as const;
/** Times after focus has settled at which the chapters page tries to land it. */
export const FOCUS_GRAB_TRIES_MS = [50, 450, 850] as const;
export const FOCUS_GRAB_TIMEOUT_MS = 1200;
/** Room kept above a chapter that the list scrolls to. */
const LANDING_ROOM = 120;

export const DETAIL_KEYS = {
  play: 'play',
  fromStart: 'from-start',
  trailer: 'trailer',
  pin: 'pin',
  mark: 'mark',
  moreChapters: 'more-chapters',
} as const;

export type ThumbKey = 'down' | 'up' | 'up-filled';
export const THUMB_RATING: Readonly<Record<ThumbKey, Rating>> = { down: -1, up: 0, 'up-filled': 1 };

const present = <T>(value: T | null | undefined | ''): value is T => value != null && value !== '';

export function minutesLabel(minutes: number, t: Translate): string | null {
  if (minutes <= 0) return null;
  if (minutes < 60) return t(TV_TEXT.runtimeMinutes, { minutes });
  const hours = Math.floor(minutes / 60);
  const rest = minutes % 60;
  return rest > 0 ? t(TV_TEXT.runtimeHours, { hours, minutes: rest }) : t(TV_TEXT.runtimeWholeHours, { hours });
}

export function secondsLabel(seconds: number | null | undefined, t: Translate): string | null {
  return seconds ? minutesLabel(Math.round(seconds / 60), t) : null;
}

export function runtimeLabel(runtime: string | null, t: Translate): string | null {
  return secondsLabel(runtimeToSeconds(cleanLabel(runtime)), t);
}

export function scoreLabel(facts: Pick<DetailFacts, 'score' | 'votes'>, t: Translate): string | null {
  return scoreLine(t(TV_TEXT.imdb), scoreFacts(facts.score, facts.votes));
}

function arcsLabel(count: number, t: Translate): string | null {
  if (count <= 0) return null;
  return count === 1 ? t(TV_TEXT.oneArc) : t(TV_TEXT.arcs, { count });
}

export function detailMeta(detail: TitleRecord, t: Translate): string[] {
  const { facts } = detail;
  const arcs = detail.kind === 'saga' ? detail.arcNumbers.length : 0;
  const length =
    detail.kind === 'reel' ? runtimeLabel(facts.runtime, t) : arcs > 0 ? t(TV_TEXT.arcCount, { count: arcs }) : null;
  return [facts.year === null ? null : `${facts.year}`, length, scoreLabel(facts, t), cleanLabel(facts.mppa)].filter(
    present,
  );
}

export function infoRows(
  detail: TitleRecord,
  t: Translate,
  namer: (code: string) => string = (code) => code,
): { label: string; value: string }[] {
  const { facts } = detail;
  const rows = [
    [TV_TEXT.genres, cleanLabel(facts.genres)],
    [TV_TEXT.writer, cleanLabel(facts.writer)],
    [TV_TEXT.director, cleanLabel(facts.director)],
    [TV_TEXT.cast, cleanLabel(facts.cast)],
    [TV_TEXT.company, cleanLabel(facts.company)],
    [TV_TEXT.audio, languageList(detail.languages, namer)],
  ] as const;
  return rows.flatMap(([key, value]) => (value ? [{ label: t(key), value }] : []));
}

export function chapterMeta(chapter: Chapter, t: Translate, formatDate: (date: Date) => string): string | null {
  const seconds = chapter.durationSeconds ?? 0;
  const released = releaseDateOf(chapter.released);
  const parts = [
    seconds > 0 ? t(TV_TEXT.runtimeMinutes, { minutes: Math.round(seconds / 60) }) : null,
    released && formatDate(released),
  ].filter(present);
  return parts.length > 0 ? parts.join(', ') : null;
}

export function heroMeta(card: CatalogueCard, t: Translate): string[] {
  if (card.kind !== 'reel' && card.kind !== 'saga') return [];
  return [
    genresLabel(card.genres),
    card.year === null ? null : `${card.year}`,
    card.kind === 'reel' ? secondsLabel(card.runtimeSeconds, t) : arcsLabel(card.facts?.arcs ?? 0, t),
    cleanLabel(card.facts?.rating),
  ].filter(present);
}

export function heroScore(card: CatalogueCard, t: Translate): string | null {
  if (card.kind !== 'reel' && card.kind !== 'saga') return null;
  return scoreLabel({ score: card.facts?.score ?? null, votes: card.facts?.votes ?? null }, t);
}

export function heroTally(card: CatalogueCard, t: Translate): string | null {
  if (card.kind !== 'saga') return null;
  return watchedTally(card.facts?.recentArc ?? { ...card.tally, arc: null }, t);
}

export function sagaDetailTally(saga: SagaDetail, t: Translate): string | null {
  return watchedTally(sagaProgress(saga), t);
}

export const backdropOf = backdropArt;

export function sagaDetailLead(hasPlayTarget: boolean, arcCount: number): string {
  if (hasPlayTarget) return DETAIL_KEYS.play;
  return arcCount > 0 ? DETAIL_KEYS.moreChapters : DETAIL_KEYS.pin;
}

export function thumbOf(rating: Rating | null): ThumbKey | null {
  return (Object.keys(THUMB_RATING) as ThumbKey[]).find((key) => THUMB_RATING[key] === rating) ?? null;
}

/** Picking the current thumb clears the rating. */
export function ratingAfter(rating: Rating | null, picked: ThumbKey): Rating | null {
  return thumbOf(rating) === picked ? null : THUMB_RATING[picked];
}

/** The chapter to land on: the one played last, the one after it when it is done, else the first to watch. */
export function chapterFocusTarget(saga: SagaDetail, lastPlayed: string | null): Chapter | null {
  const chapters = orderedChapters(saga);
  const lead = nextChapter(saga) ?? chapters[0] ?? null;
  const place = lastPlayed === null ? -1 : chapters.findIndex((chapter) => chapter.id === lastPlayed);
  const last = chapters[place];
  if (!last) return lead;
  return isChapterDone(saga, last) ? (chapters[place + 1] ?? lead) : last;
}

export const arcChapters = chaptersInOrder;

export function isArcWatched(saga: SagaDetail, arc: Arc): boolean {
  return arc.chapters.length > 0 && arc.chapters.every((chapter) => isChapterDone(saga, chapter));
}

export function isArcRendered(index: number, active: number, focused: number, target: number): boolean {
  return Math.abs(index - active) <= 1 || index === focused || index === target;
}

export function arcPlaceholderHeight(
  arc: Arc,
  measured: number | undefined,
  rowHeight: number,
  headerHeight: number,
): number {
  return measured ?? headerHeight + arc.chapters.length * rowHeight;
}

export function chapterRowHeight(spacing: (steps: number) => number): number {
  return CHAPTER_THUMB_H + 2 * spacing(2) + 2 * ROW_BORDER + spacing(3);
}

export function arcHeaderHeight(spacing: (steps: number) => number, headingSize: number): number {
  return spacing(4) + spacing(3) + Math.round(headingSize * 1.3);
}

function ringRoom(focus: { width: number; offset: number }): number {
  return focus.width + focus.offset;
}

export function arcPillGap(spacing: (steps: number) => number, focus: { width: number; offset: number }): number {
  return spacing(2) + 2 * ringRoom(focus);
}

export function arcScrollY(arcY: number, chapterY: number | undefined): number {
  return chapterY === undefined ? arcY : Math.max(0, arcY + chapterY - LANDING_ROOM);
}

/** None once the viewer has moved on. */
export function landingScrollY(
  focused: string | null,
  target: string | null,
  arcY: number | undefined,
  chapterY: number | undefined,
): number | null {
  if (target === null || arcY === undefined) return null;
  return focused === null || focused === target ? arcScrollY(arcY, chapterY) : null;
}

export function chapterEntryNode<Node>(target: Node | null, column: Node | null, hasTarget: boolean): Node | null {
  return hasTarget && target ? target : column;
}

/** A device that should run few players keeps one tab page. */
export function tabsKept(platform: string, limited: boolean): number {
  return platform === 'android' && limited ? 1 : 2;
}

export function railEstimate(): number {
  return POSTER_H + 80;
}

export function railIsEmpty(pending: boolean, failed: boolean, cardCount: number): boolean {
  return !pending && !failed && cardCount === 0;
}

export function heroHeight(windowHeight: number): number {
  return Math.round(windowHeight * HERO_SHARE);
}

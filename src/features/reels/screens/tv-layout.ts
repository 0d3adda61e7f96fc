import type { Arc } from '../records.types';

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

export function sagaDetailLead(hasPlayTarget: boolean, arcCount: number): string {
  if (hasPlayTarget) return DETAIL_KEYS.play;
  return arcCount > 0 ? DETAIL_KEYS.moreChapters : DETAIL_KEYS.pin;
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

export function railIsEmpty(pending: boolean, failed: boolean, cardCount: number): boolean {
  return !pending && !failed && cardCount === 0;
}

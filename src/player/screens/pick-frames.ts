import type { PickRow } from '../engine/tracks/picks.types';

/** How far below the top edge a phone shows the row on which a picker opens. */
export const PHONE_SCROLL_LEAD = 48;

export interface PickFrame {
  width: number;
  maxHeight: number;
}

/** The panel of a picker, by the size of the window. */
export function mediaPickFrame(width: number, height: number, tv: boolean, margin: number): PickFrame {
  if (tv) return { width: Math.min(620, 0.4 * width), maxHeight: Math.floor(0.62 * height) };
  return {
    width: Math.min(480, Math.max(300, 0.58 * width), width - 2 * margin),
    maxHeight: Math.floor(0.9 * height),
  };
}

/** The places of the rows that take the first focus and that are scrolled into view; -1 for none. */
export function pickLanding(rows: readonly PickRow[], tv: boolean): { focus: number; scroll: number } {
  const selected = rows.findIndex((row) => row.selected);
  const open = rows.findIndex((row) => !row.disabled);
  const focus = selected >= 0 && !rows[selected]?.disabled ? selected : open;
  return { focus, scroll: tv || selected < 0 ? focus : selected };
}

export interface ScrollMeasures {
  headerHeight: number;
  /** Within the rows. */
  rowTop: number;
  rowHeight: number;
  viewport: number;
}

export function pickScrollTarget(tv: boolean, { headerHeight, rowTop, rowHeight, viewport }: ScrollMeasures): number {
  const top = headerHeight + rowTop;
  return Math.max(0, tv ? top + rowHeight - viewport : top - PHONE_SCROLL_LEAD);
}

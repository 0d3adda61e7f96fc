import type { PickRow } from '../engine/tracks/picks.types';

/** How far below the top edge a phone shows the row on which a picker opens. */
const PHONE_SCROLL_LEAD = 48;

interface PickFrame {
  width: number;
  maxHeight: number;
  /** The footer stands beside the rows, not below them. */
  sideFooter: boolean;
}

/** The panel of a picker over the picture, by the size of the window. */
export function mediaPickFrame(width: number, height: number, tv: boolean, margin: number): PickFrame {
  return pickFrame(width, height, tv, margin, 0.62);
}

/** The same over the application's pages. */
export function pickDialogFrame(
  width: number,
  height: number,
  tv: boolean,
  footer: boolean,
  margin: number,
): PickFrame {
  const frame = pickFrame(width, height, tv, margin, 0.76);
  if (tv || !footer || width <= height) return frame;
  return { ...frame, width: Math.min(720, width - 2 * margin), sideFooter: true };
}

function pickFrame(width: number, height: number, tv: boolean, margin: number, tvShare: number): PickFrame {
  return {
    width: tv ? Math.min(620, 0.4 * width) : Math.min(480, Math.max(300, 0.58 * width), width - 2 * margin),
    maxHeight: Math.floor((tv ? tvShare : 0.9) * height),
    sideFooter: false,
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

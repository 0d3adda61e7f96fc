import type { GuideCell } from './cells';
import { GUIDE_SLOT_MS, msToPx } from './window';

/** The stretch of time whose cells are drawn. */
export interface GuideRange {
  from: number;
  to: number;
}

export const WHOLE_GUIDE: GuideRange = { from: 0, to: Number.MAX_SAFE_INTEGER };

interface GuideView {
  pxPerMinute: number;
  viewportWidth: number;
  scrollX: number;
  windowStart: number;
}

/** The visible time with as much before and after it. */
export function guideRange({ pxPerMinute, viewportWidth, scrollX, windowStart }: GuideView): GuideRange {
  const slotWidth = msToPx(GUIDE_SLOT_MS, pxPerMinute);
  if (slotWidth <= 0) return WHOLE_GUIDE;
  const across = Math.ceil(Math.max(0, viewportWidth) / slotWidth);
  const first = Math.floor(Math.max(0, scrollX) / slotWidth);
  return {
    from: windowStart + (first - across) * GUIDE_SLOT_MS,
    to: windowStart + (first + 2 * across + 1) * GUIDE_SLOT_MS,
  };
}

export function sameGuideRange(one: GuideRange, other: GuideRange): boolean {
  return one.from === other.from && one.to === other.to;
}

/** A cell to draw, or the room of cells that aren't drawn. */
export type GuideRowPart =
  { kind: 'cell'; width: number; index: number; cell: GuideCell } | { kind: 'spacer'; width: number; index: number };

interface GuideDrawing {
  minCellWidth: number;
  pxPerMinute: number;
  range: GuideRange;
}

/** Together as wide as all cells. */
export function guideRowParts(
  cells: readonly GuideCell[],
  { minCellWidth, pxPerMinute, range }: GuideDrawing,
): GuideRowPart[] {
  const parts: GuideRowPart[] = [];
  cells.forEach((cell, index) => {
    const width = Math.max(minCellWidth, msToPx(cell.end - cell.start, pxPerMinute));
    if (cell.end > range.from && cell.start < range.to) {
      parts.push({ kind: 'cell', width, index, cell });
      return;
    }
    const last = parts.at(-1);
    if (last?.kind === 'spacer') last.width += width;
    else parts.push({ kind: 'spacer', width, index });
  });
  return parts;
}

import { useEffect, useState } from 'react';
import { type GuideRange, guideRange, sameGuideRange } from '../drawn-parts';
import { GUIDE_SLOT_MS, type GuideWindow, msToPx, TV_PX_PER_MINUTE } from '../window';

interface DrawnRow {
  index: number;
  range: GuideRange;
  draw: (range: GuideRange) => void;
}

/** Each reaches further than the one before. */
interface Stretches {
  /** What the viewer sees. */
  seen: GuideRange;
  /** A row that draws less is drawn anew, when there is time for it. */
  enough: GuideRange;
  /** What it draws then. */
  ahead: GuideRange;
}

export interface FocusedCell extends GuideRange {
  rowIndex: number;
  /** From the start of the cell before it to the end of the one after it. */
  around: GuideRange;
}

/** Shares of the visible time. The more is drawn, the longer each press takes. */
const ENOUGH = 0.2;
const AHEAD = 0.5;

function stretchesAt({ start, end }: GuideWindow, { from, to }: GuideRange): Stretches {
  const range = guideRange({
    pxPerMinute: TV_PX_PER_MINUTE,
    viewportWidth: msToPx(to - from, TV_PX_PER_MINUTE),
    scrollX: msToPx(from - start, TV_PX_PER_MINUTE),
    windowStart: start,
  });
  const across = (range.to - range.from - GUIDE_SLOT_MS) / 3;
  const reaching = (share: number) => ({
    from: Math.max(start, range.from + across * (1 - share)),
    to: Math.min(end, range.to - across * (1 - share)),
  });
  return { seen: reaching(0), enough: reaching(ENOUGH), ahead: reaching(AHEAD) };
}

/** Where the time axis will stand when it has moved just enough to show the cell. */
function viewShowing({ from, to }: GuideRange, cell: GuideRange): GuideRange {
  const [before, after] = [cell.from - from, cell.to - to];
  let move = 0;
  if (before > 0 && after > 0) move = Math.min(before, after);
  else if (before < 0 && after < 0) move = Math.max(before, after);
  return { from: from + move, to: to + move };
}

const covers = (range: GuideRange, { from, to }: GuideRange) => range.from <= from && range.to >= to;

/**
 * Which stretch of time each row draws. All rows at once would hold up the next key press, so they follow the time axis
 * one by one between presses, the nearest first. Only what would leave a hole on the screen is drawn with the press.
 */
export class DrawnTime {
  readonly #window: GuideWindow;
  readonly #rows = new Set<DrawnRow>();
  #view: GuideRange;
  #stretches: Stretches;
  #rowsInView: number;
  #topRow = 0;
  #focused: FocusedCell | null = null;
  #timer: ReturnType<typeof setTimeout> | null = null;

  constructor(window: GuideWindow, view: GuideRange, rowsInView: number) {
    this.#window = window;
    this.#view = view;
    this.#rowsInView = rowsInView;
    this.#stretches = stretchesAt(window, view);
  }

  /** A row that comes into being draws what is seen; the rest follows between key presses. */
  readonly first = (): GuideRange => this.#stretches.seen;

  join(row: DrawnRow): () => void {
    this.#rows.add(row);
    this.#plan();
    return () => this.#rows.delete(row);
  }

  /** The time axis stands elsewhere, or is wider. */
  look(view: GuideRange): void {
    this.#view = view;
    const next = stretchesAt(this.#window, view);
    if (sameGuideRange(next.seen, this.#stretches.seen)) return;
    this.#stretches = next;
    this.#plan();
  }

  /** Focus has come to a cell, and the time axis and the rows move to show it. */
  focus(cell: FocusedCell): void {
    this.#focused = cell;
    this.#topRow = Math.max(cell.rowIndex - this.#rowsInView + 1, Math.min(this.#topRow, cell.rowIndex));
    this.look(viewShowing(this.#view, cell));
    const { seen } = this.#stretches;
    for (const row of this.#rows) {
      const isSeen = row.index >= this.#topRow && row.index < this.#topRow + this.#rowsInView;
      if ((isSeen && !covers(row.range, seen)) || this.#lacksNeighbours(row)) this.#draw(row, seen);
    }
  }

  /** Both cells beside the focused one must be there for the next press, however far away they are. */
  #lacksNeighbours(row: DrawnRow): boolean {
    return row.index === this.#focused?.rowIndex && !covers(row.range, this.#focused.around);
  }

  /** Draws at least this, and keeps what is drawn and near. */
  #draw(row: DrawnRow, least: GuideRange): void {
    const { ahead } = this.#stretches;
    const around = row.index === this.#focused?.rowIndex ? this.#focused.around : least;
    row.range = {
      from: Math.min(around.from, Math.max(ahead.from, Math.min(row.range.from, least.from))),
      to: Math.max(around.to, Math.min(ahead.to, Math.max(row.range.to, least.to))),
    };
    row.draw(row.range);
  }

  #plan(): void {
    this.#timer ??= setTimeout(() => {
      this.#timer = null;
      const at = this.#focused?.rowIndex ?? 0;
      const [next, ...others] = [...this.#rows]
        .filter((row) => !covers(row.range, this.#stretches.enough))
        .sort((one, other) => Math.abs(one.index - at) - Math.abs(other.index - at));
      if (next) this.#draw(next, this.#stretches.ahead);
      if (others.length > 0) this.#plan();
    });
  }
}

export function useDrawnRange(time: DrawnTime, index: number): GuideRange {
  const [range, draw] = useState(time.first);
  const [row] = useState(() => ({ index, range, draw }));
  useEffect(() => {
    row.index = index;
    return time.join(row);
  }, [time, row, index]);
  return range;
}

import type { Airing, Station } from '../records.types';
import type { GuideWindow } from './window';

/** No airing reaches into the last minutes of the window. */
export const GUIDE_TAIL_TRIM_MS = 17 * 60_000;
/** A shorter hole belongs to the airing before it. */
export const GUIDE_HOLE_MS = 15 * 60_000;
/** A shorter cell belongs to the one after it. */
export const GUIDE_MIN_CELL_MS = 2 * 60_000;

export interface GuideCell {
  start: number;
  end: number;
  /** Null where nothing is listed. */
  airing: Airing | null;
}

export interface GuideRow {
  station: Station;
  /** One after the other, from the window's start to its end. */
  cells: readonly GuideCell[];
}

const gap = (start: number, end: number): GuideCell => ({ start, end, airing: null });

/** The airings that touch the window, cut to it. */
function clipped(airings: readonly Airing[], { start, end }: GuideWindow): GuideCell[] {
  const last = end - GUIDE_TAIL_TRIM_MS;
  const cells: GuideCell[] = [];
  for (const airing of airings) {
    const from = airing.startsAt ?? start;
    const to = airing.endsAt ?? end;
    if (to >= start && from <= last) cells.push({ start: Math.max(from, start), end: Math.min(to, last), airing });
  }
  return cells.sort((one, other) => one.start - other.start);
}

/** Each cell reaches to the next one; a long hole between them becomes a cell of its own. */
function joined(cells: readonly GuideCell[]): GuideCell[] {
  return cells.flatMap((cell, place) => {
    const next = cells[place + 1];
    if (!next) return [cell];
    if (next.start - cell.end < GUIDE_HOLE_MS) return [{ ...cell, end: next.start }];
    return [cell, gap(cell.end, next.start)];
  });
}

/** Cells too short to be seen leave their time to the one after them. */
function folded(cells: readonly GuideCell[]): GuideCell[] {
  const kept: GuideCell[] = [];
  let carried: number | null = null;
  cells.forEach((cell, place) => {
    const start = carried ?? cell.start;
    const isLast = place === cells.length - 1;
    if (!isLast && cell.end - start < GUIDE_MIN_CELL_MS) {
      carried = start;
      return;
    }
    carried = null;
    kept.push({ ...cell, start, end: isLast ? Math.max(cell.end, start + GUIDE_MIN_CELL_MS) : cell.end });
  });
  return kept;
}

/** A station's listings as one row of the guide, whatever holes and overlaps they have. */
export function guideCells(airings: readonly Airing[], window: GuideWindow): GuideCell[] {
  const cells = clipped(airings, window);
  const [first, last] = [cells[0], cells.at(-1)];
  if (!first || !last) return [gap(window.start, window.end)];
  if (first.start > window.start) cells.unshift(gap(window.start, first.start));
  if (last.end < window.end) cells.push(gap(last.end, window.end));
  return folded(joined(cells));
}

/** One row for each station. A row is worked out once, however often more stations are added. */
export function guideRowsIn(window: GuideWindow): (stations: readonly Station[]) => GuideRow[] {
  const made = new WeakMap<Station, GuideRow>();
  const rowOf = (station: Station) => {
    let row = made.get(station);
    if (!row) {
      row = { station, cells: guideCells(station.airings, window) };
      made.set(station, row);
    }
    return row;
  };
  return (stations) => stations.map(rowOf);
}

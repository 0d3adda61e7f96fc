import { cellAt, type Places } from './places';

/** Cells from `first` up to, but without, `end`. */
export interface Range {
  first: number;
  end: number;
}

export interface View {
  offset: number;
  length: number;
}

/** Cells that stay drawn beyond the wanted ones, so that a step back and forth draws nothing. */
const SLACK = 2;

export function visibleRange(places: Places, count: number, { offset, length }: View): Range {
  if (count === 0) return { first: 0, end: 0 };
  return { first: cellAt(places, count, offset), end: cellAt(places, count, offset + length - 1) + 1 };
}

/** The visible cells and those around them, `windowSize` visible lengths in all, and always one more on each side. */
export function wantedRange(places: Places, count: number, view: View, windowSize: number): Range {
  const around = (view.length * Math.max(0, windowSize - 1)) / 2;
  const { first, end } = visibleRange(places, count, {
    offset: view.offset - around,
    length: view.length + 2 * around,
  });
  return { first: Math.max(0, first - 1), end: Math.min(count, end + 1) };
}

/** Both as one, so that what is drawn stays; the second alone when they lie apart. */
export function joined(one: Range, other: Range): Range {
  if (one.end < other.first || other.end < one.first) return other;
  return { first: Math.min(one.first, other.first), end: Math.max(one.end, other.end) };
}

/**
 * One small step from the drawn cells towards the wanted ones: a cell more on the side to which the viewer moves,
 * then on the other. The same range when there is nothing left to do.
 */
export function nextRange(drawn: Range, wanted: Range, visible: Range, forward: boolean): Range {
  if (drawn.end < visible.first || drawn.first > visible.end) return visible;
  let first = Math.max(drawn.first, wanted.first - SLACK);
  let end = Math.min(drawn.end, wanted.end + SLACK);
  const before = first > wanted.first;
  const after = end < wanted.end;
  if (after && (forward || !before)) end += 1;
  else if (before) first -= 1;
  return first === drawn.first && end === drawn.end ? drawn : { first, end };
}

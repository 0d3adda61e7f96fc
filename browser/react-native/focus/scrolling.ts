import { type Direction, isForward, isSideways } from './geometry';
import type { Item } from './records';

/** What the engine asks of a scroll view or a list. Distances are in the layout's own units. */
export interface Scroller {
  readonly horizontal: boolean;
  /** Shows a part of the content. */
  readonly box: HTMLElement | null;
  /** How far the content can still move towards its start, or towards its end. */
  room(forward: boolean): number;
  /** Moves the content at once and answers how far it went. */
  scrollBy(distance: number): number;
  /** Draws more items on one side at once; false when there are none. */
  drawMore(forward: boolean): boolean;
}

export const scrollsAlong = ({ horizontal }: Scroller, direction: Direction) => horizontal === isSideways(direction);

/** Layout units are pixels before the stage is scaled to the window. */
const scaleOf = (box: HTMLElement, width: number) => width / (box.offsetWidth || 1) || 1;

/** Moves the scroll views around the element just enough to show it. */
export function reveal({ element, place }: Item): void {
  if (!element || !place || place.scrollers.length === 0) return;
  const { left, top, right, bottom } = element.getBoundingClientRect();
  const moved = { x: 0, y: 0 };
  for (const scroller of place.scrollers) {
    const { box, horizontal } = scroller;
    if (!box) continue;
    const view = box.getBoundingClientRect();
    const shift = horizontal ? moved.x : moved.y;
    const before = (horizontal ? left - view.left : top - view.top) - shift;
    const after = (horizontal ? right - view.right : bottom - view.bottom) - shift;
    // An element longer than its view shows its beginning.
    const distance = before < 0 ? before : Math.min(before, Math.max(0, after));
    if (distance === 0) continue;
    const scale = scaleOf(box, view.width);
    const went = scroller.scrollBy(distance / scale) * scale;
    if (horizontal) moved.x += went;
    else moved.y += went;
  }
}

/** Nothing is left to focus that way, but there may be a heading or an end to see. */
export function scrollOn(scroller: Scroller, direction: Direction): boolean {
  const { box, horizontal } = scroller;
  if (!box) return false;
  const half = (horizontal ? box.offsetWidth : box.offsetHeight) / 2;
  const distance = Math.min(half, scroller.room(isForward(direction)));
  return distance >= 1 && scroller.scrollBy(isForward(direction) ? distance : -distance) !== 0;
}

import { type Direction, isForward, nearest } from './geometry';
import { land } from './holder';
import {
  canTakeFocus,
  entryOf,
  type FocusWindow,
  type Group,
  Guide,
  guidesAround,
  type Item,
  isEntry,
  isInside,
  type Place,
  resolve,
} from './records';
import { type Scroller, scrollOn, scrollsAlong } from './scrolling';

/** So many cells in a row may have nothing to focus before the list only scrolls on. */
const MOST_DRAWN = 20;

/** An element, or a guide that stands for what is in it. */
type Candidate = Item | Guide;

/** What a search needs to know of the element from which it starts. */
interface Start {
  item: Item;
  guides: readonly Guide[];
  scrollers: readonly Scroller[];
}

/** Cells that their own scroll view hides don't count from outside it. */
function isHidden(element: HTMLElement, scrollers: readonly Scroller[], start: Start): boolean {
  let box: DOMRect | undefined;
  for (const around of scrollers) {
    if (start.scrollers.includes(around)) return false;
    const view = around.box?.getBoundingClientRect();
    if (!view) continue;
    box ??= element.getBoundingClientRect();
    if (box.right <= view.left || box.left >= view.right || box.bottom <= view.top || box.top >= view.bottom) {
      return true;
    }
  }
  return false;
}

function collect(group: Group, within: Scroller | null, start: Start, found: Candidate[]): void {
  const isIn = (place: Place | null) => !within || place?.scrollers.includes(within);
  const add = (candidate: Candidate) => {
    const { element, place } = candidate;
    if (element && place && !isHidden(element, place.scrollers, start)) found.push(candidate);
  };
  for (const item of group.items) if (item !== start.item && isIn(item.place) && canTakeFocus(item)) add(item);
  for (const guide of group.guides) {
    if (start.guides.includes(guide) || !isEntry(guide)) collect(guide, within, start, found);
    else if (isIn(guide.place)) add(guide);
  }
}

function search(group: Group, within: Scroller | null, start: Start, direction: Direction): Item | null {
  const source = start.item.element;
  if (!source) return null;
  const found: Candidate[] = [];
  collect(group, within, start, found);
  const boxes = found.map(({ element }) => (element as HTMLElement).getBoundingClientRect());
  const winner = found[nearest(source.getBoundingClientRect(), boxes, direction)];
  return winner instanceof Guide ? entryOf(winner) : (winner ?? null);
}

/** Moves focus by one press of an arrow. It stays where nothing lies that way. */
export function move(window: FocusWindow, direction: Direction): void {
  const item = window.holder;
  if (!item?.place) return;
  const guides = [...guidesAround(item.place)];
  const trap = guides.find(({ traps }) => traps[direction]);

  const linked = resolve(item.links[direction], window);
  if (linked && (!trap || isInside(linked, trap))) {
    land(linked);
    return;
  }

  const { scrollers } = item.place;
  const start = { item, guides, scrollers };
  const group = trap ?? window;
  for (const scroller of scrollers) {
    if (!scrollsAlong(scroller, direction)) continue;
    let next = search(group, scroller, start, direction);
    // What a list around the trap would draw is out of reach.
    const reachable = !trap?.place?.scrollers.includes(scroller);
    for (let drawn = 0; !next && reachable && drawn < MOST_DRAWN; drawn++) {
      if (!scroller.drawMore(isForward(direction))) break;
      next = search(group, scroller, start, direction);
    }
    if (next) {
      land(next);
      return;
    }
    if (scrollOn(scroller, direction)) return;
  }
  const next = search(group, null, start, direction);
  if (next) land(next);
}

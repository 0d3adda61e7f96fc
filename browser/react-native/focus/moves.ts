import { type Direction, isForward, nearest } from './geometry';
import { land } from './holder';
import {
  canTakeFocus,
  entryOf,
  type FocusWindow,
  type Group,
  type Guide,
  guidesAround,
  type Item,
  isInside,
  type Place,
  resolve,
} from './records';
import { type Scroller, scrollOn, scrollsAlong } from './scrolling';

interface Candidate {
  element: HTMLElement;
  item: Item;
}

/** What a search needs to know of the element from which it starts. */
interface Start {
  item: Item;
  guides: ReadonlySet<Guide>;
  scrollers: ReadonlySet<Scroller>;
}

/** Cells that their own scroll view hides don't count from outside it. */
function isHidden(element: HTMLElement, scrollers: readonly Scroller[], start: Start): boolean {
  let box: DOMRect | undefined;
  for (const around of scrollers) {
    if (start.scrollers.has(around)) return false;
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
  const add = (element: HTMLElement | null, item: Item, place: Place | null) => {
    if (!element || !place || (within && !place.scrollers.includes(within))) return;
    if (!isHidden(element, place.scrollers, start)) found.push({ element, item });
  };
  for (const item of group.items) {
    if (item !== start.item && canTakeFocus(item)) add(item.element, item, item.place);
  }
  for (const guide of group.guides) {
    const entry = start.guides.has(guide) ? null : entryOf(guide);
    if (entry) add(guide.element, entry, guide.place);
    else collect(guide, within, start, found);
  }
}

function search(group: Group, within: Scroller | null, start: Start, direction: Direction): Item | null {
  const source = start.item.element;
  if (!source) return null;
  const found: Candidate[] = [];
  collect(group, within, start, found);
  const boxes = found.map(({ element }) => element.getBoundingClientRect());
  return found[nearest(source.getBoundingClientRect(), boxes, direction)]?.item ?? null;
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
  const start = { item, guides: new Set(guides), scrollers: new Set(scrollers) };
  const group = trap ?? window;
  for (const scroller of scrollers) {
    if (!scrollsAlong(scroller, direction)) continue;
    let next = search(group, scroller, start, direction);
    while (!next && scroller.drawMore(isForward(direction))) next = search(group, scroller, start, direction);
    if (next) {
      land(next);
      return;
    }
    if (scrollOn(scroller, direction)) return;
  }
  const next = search(group, null, start, direction);
  if (next) land(next);
}

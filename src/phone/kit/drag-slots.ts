/** How far a finger moves sideways, in points, before it drags. */
export const DRAG_SLOP = 10;
const SIDEWAYS = 1.5;

/** By key; a tab that isn't laid out yet has none. */
export type TabWidths = Readonly<Record<string, number>>;

/** A move that goes rather up or down is no drag. */
export function startsDrag(dx: number, dy: number): boolean {
  return Math.abs(dx) > DRAG_SLOP && Math.abs(dx) > SIDEWAYS * Math.abs(dy);
}

export function tabLeft(order: readonly string[], key: string, widths: TabWidths, gap: number): number {
  const place = order.indexOf(key);
  const before = place < 0 ? order : order.slice(0, place);
  return before.reduce((left, one) => left + (widths[one] ?? 0) + gap, 0);
}

export function placeTab(order: readonly string[], key: string, index: number): string[] {
  if (!order.includes(key)) return [...order];
  const others = order.filter((one) => one !== key);
  const place = Math.max(0, index);
  return [...others.slice(0, place), key, ...others.slice(place)];
}

/** For each slot, the middle of the tab if it stood there. */
export function slotCentres(order: readonly string[], key: string, widths: TabWidths, gap: number): number[] {
  const half = (widths[key] ?? 0) / 2;
  return order.map((_, slot) => tabLeft(placeTab(order, key, slot), key, widths, gap) + half);
}

/** Of two slots equally near the first wins. */
export function nearestSlot(centres: readonly number[], x: number): number {
  let nearest = 0;
  centres.forEach((centre, slot) => {
    if (Math.abs(centre - x) < Math.abs((centres[nearest] ?? 0) - x)) nearest = slot;
  });
  return nearest;
}

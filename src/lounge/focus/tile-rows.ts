interface FocusRing {
  width: number;
  offset: number;
}

/** The space that a focus ring needs around its element. */
export function ringRoom(focus: FocusRing): number {
  return Math.ceil(focus.width + focus.offset);
}

/** Keeps the list in its place and leaves the rings of its edge rows unclipped. */
export function ringRoomScroll(focus: FocusRing): { view: { margin: number }; content: { padding: number } } {
  const room = ringRoom(focus);
  return { view: { margin: -room }, content: { padding: room } };
}

/** For the rows of a list that scrolls: its edge would cut a ring that lies around the row in focus. */
export function innerRing({ width }: FocusRing): { outlineOffset: number } {
  return { outlineOffset: -width };
}

export function entryScrollY(y: number, room: number): number {
  return Math.max(0, y - room);
}

/** Each tile counts with the gap on both sides; the outer gaps may use the side padding. */
export function loungeTilesPerRow(width: number, sidePad: number, gap: number, tile: number): number {
  return Math.max(1, Math.floor((width - 2 * sidePad + 2 * gap) / (tile + 2 * gap)));
}

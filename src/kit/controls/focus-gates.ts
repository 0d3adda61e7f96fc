/** Whether the target row of an open dialog asks for focus. */
export function entryClaims(tv: boolean, open: boolean, target: boolean, released: boolean): boolean {
  return tv && open && target && !released;
}

/** What an element says of itself wins; a lock closes only those that say nothing. */
export function lockedSelectable(selectable: boolean | undefined, locked: boolean): boolean | undefined {
  return selectable ?? (locked ? false : undefined);
}

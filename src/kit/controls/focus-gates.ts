/** Whether the target row of an open dialog asks for focus. */
export function entryClaims(tv: boolean, open: boolean, target: boolean, released: boolean): boolean {
  return tv && open && target && !released;
}

export function modalEntryLocked(open: boolean, rowLock: boolean, target: boolean, released: boolean): boolean {
  return open && rowLock && target && !released;
}

export function modalRowSelectable(locked: boolean, isTarget: boolean): boolean {
  return !locked || isTarget;
}

/** What an element says of itself wins; a lock closes only those that say nothing. */
export function lockedSelectable(selectable: boolean | undefined, locked: boolean): boolean | undefined {
  return selectable ?? (locked ? false : undefined);
}

export function overlayArmed(active: boolean, atOnce: boolean, armed: boolean): boolean {
  return active && (atOnce || armed);
}

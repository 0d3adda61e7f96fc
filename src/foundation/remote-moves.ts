export type Arrow = 'up' | 'down' | 'left' | 'right';

const ARROWS: readonly string[] = ['up', 'down', 'left', 'right'];

function arrowAfter(prefix: string, type: string): Arrow | null {
  const ending = type.startsWith(prefix) ? type.slice(prefix.length).toLowerCase() : '';
  return ARROWS.includes(ending) ? (ending as Arrow) : null;
}

/** A press counts when its key comes up, a long press while it is down, a swipe at once. */
export function countsAsPress(type: string | null | undefined, action?: number | null): boolean {
  if (!type || type === 'focus' || type === 'blur') return false;
  return type.startsWith('long') ? action === 0 : action !== 0;
}

export function pressedArrow(type: string | null | undefined, action?: number | null): Arrow | null {
  return type && ARROWS.includes(type) && countsAsPress(type, action) ? (type as Arrow) : null;
}

export function swipedArrow(type: string | null | undefined): Arrow | null {
  return type ? arrowAfter('swipe', type) : null;
}

/** The direction that an event names, whether it counts as a press or not. */
export function namedArrow(type: string): Arrow | null {
  return ARROWS.includes(type) ? (type as Arrow) : (swipedArrow(type) ?? arrowAfter('long', type));
}

/** The direction that an event means. */
export function remoteMove(type: string | null | undefined, action?: number | null): Arrow | null {
  return type && countsAsPress(type, action) ? namedArrow(type) : null;
}

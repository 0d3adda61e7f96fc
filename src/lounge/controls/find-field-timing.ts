/** From a search call to the open input, in milliseconds. */
export const FIND_OPEN_DELAY_MS = 400;
/** From the closed input to the next dismissal, in milliseconds. */
export const FIND_DISMISS_MS = 500;

export interface FindDismissal {
  /** Rises each time the input has closed and settled. */
  epoch: number;
  /** The first result may take focus. */
  armFirst: boolean;
}

export const FRESH_DISMISSAL: FindDismissal = { epoch: 0, armFirst: false };

export function editingEdge(previous: boolean, next: boolean): 'opened' | 'closed' | null {
  if (previous === next) return null;
  return next ? 'opened' : 'closed';
}

export function closeFocus(submitted: boolean, refocusOnClose: boolean): 'stay' | 'refocus' {
  return submitted && !refocusOnClose ? 'stay' : 'refocus';
}

export function settleDismissal(state: FindDismissal, armFirst: boolean): FindDismissal {
  return { epoch: state.epoch + 1, armFirst };
}

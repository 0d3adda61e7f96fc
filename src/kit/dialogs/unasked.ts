import { useRef, useSyncExternalStore } from 'react';
import { approveQueued, subscribeApprove } from './modal-queue';

/**
 * For what comes up by itself: whether it may be shown now. It waits until no question is open, so that a press that was
 * meant for one doesn't answer the other. What is there already stays beneath a question.
 */
export function useUnasked(wanted: boolean): boolean {
  const shown = useRef(false);
  shown.current = useSyncExternalStore(subscribeApprove, () => wanted && (shown.current || !approveQueued()));
  return shown.current;
}

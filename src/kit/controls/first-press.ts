import { useCallback, useEffect, useRef } from 'react';
import { isRecent, useLatest } from '@/foundation';

/** The second half of a double press on a card reaches the page that the first half has opened. */
const DOUBLE_PRESS_MS = 300;
/** What comes up by itself meets a press that was on its way to what lay there before. */
export const UNREAD_MS = 500;

/** The press of something that was just opened, deaf in the first moment after it is drawn. */
export function useMeantPress<Given extends unknown[]>(
  press: (...given: Given) => void,
  momentMs = DOUBLE_PRESS_MS,
): (...given: Given) => void {
  const drawnAt = useRef(Number.POSITIVE_INFINITY);
  const latest = useLatest(press);
  useEffect(() => {
    drawnAt.current = Date.now();
  }, []);
  return useCallback(
    (...given: Given) => {
      if (!isRecent(drawnAt.current, momentMs)) latest.current(...given);
    },
    [latest, momentMs],
  );
}

import { useCallback, useEffect, useRef } from 'react';
import { isRecent } from '@/foundation/is-recent';
import { useLatest } from '@/foundation/use-latest';

/** The second half of a double press on a card reaches the page that the first half has opened. */
const FIRST_MOMENT_MS = 300;

/** The press of a page's main action, deaf in the first moment after the page is drawn. */
export function useMeantPress<Given extends unknown[]>(press: (...given: Given) => void): (...given: Given) => void {
  const drawnAt = useRef(Number.POSITIVE_INFINITY);
  const latest = useLatest(press);
  useEffect(() => {
    drawnAt.current = Date.now();
  }, []);
  return useCallback(
    (...given: Given) => {
      if (!isRecent(drawnAt.current, FIRST_MOMENT_MS)) latest.current(...given);
    },
    [latest],
  );
}

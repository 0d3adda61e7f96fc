import { useCallback, useEffect, useState } from 'react';
import { useTVEventHandler } from 'react-native';

/** Controls hide this long after the last key. */
export const CHROME_IDLE_MS = 6000;

/**
 * Controls that come with every key and go by themselves.
 * @param locked keeps them on the screen
 * @param ignore tells the keys that don't bring them back
 */
export function useIdleChrome(locked: boolean, ignore?: (type: string) => boolean) {
  /** Each waking begins the time anew. */
  const [{ shown, wakes }, setChrome] = useState({ shown: true, wakes: 0 });
  const wake = useCallback(() => setChrome((now) => ({ shown: true, wakes: now.wakes + 1 })), []);
  const hide = useCallback(() => setChrome((now) => ({ ...now, shown: false })), []);

  useTVEventHandler(({ eventType }) => {
    if (eventType === 'focus' || eventType === 'blur' || ignore?.(eventType)) return;
    // A pointer that moves keeps them, but brings none back.
    if (shown || eventType !== 'hover') wake();
  });
  // biome-ignore lint/correctness/useExhaustiveDependencies: see `wakes`
  useEffect(() => {
    if (!shown || locked) return undefined;
    const timer = setTimeout(hide, CHROME_IDLE_MS);
    return () => clearTimeout(timer);
  }, [shown, locked, wakes, hide]);

  return { shown, wake, hide };
}

import { useEffect } from 'react';

/** The first screen has its requests and its pictures by then. */
const WARM_PAGES_MS = 1500;

/** Loads what the next taps will need, so that they are answered at once. */
export function useWarmLater(warm: () => void): void {
  useEffect(() => {
    const timer = setTimeout(warm, WARM_PAGES_MS);
    return () => clearTimeout(timer);
  }, [warm]);
}

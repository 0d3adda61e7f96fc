import { useEffect, useState } from 'react';
import { hostNow } from '@/foundation';
import { useHostClock, watchReturn } from '@/state';
import { nextBoundary } from './airings';
import type { Airing } from './records.types';

const HOUR_MS = 3600_000;

/** How often the line of the present moves on. */
export const NOW_LINE_TICK_MS = 30_000;

/** A time that moves only when one of the airings begins or ends, or an hour has passed. */
export function useBoundaryClock(airings: readonly Airing[]): number {
  const [now, setNow] = useState(hostNow);
  useEffect(() => {
    const present = hostNow();
    const next = nextBoundary(airings, present);
    if (present !== now && nextBoundary(airings, now) !== next) {
      setNow(present);
      return undefined;
    }
    if (next === null) return undefined;
    const timer = setTimeout(() => setNow(hostNow()), Math.min(next - present + 1, HOUR_MS));
    return () => clearTimeout(timer);
  }, [airings, now]);
  useEffect(() => watchReturn(() => setNow(hostNow())), []);
  return now;
}

export function useNowLineClock(): number {
  return useHostClock(NOW_LINE_TICK_MS);
}

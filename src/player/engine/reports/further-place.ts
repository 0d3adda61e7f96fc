import { useEffect, useRef } from 'react';
import { isRecent, useLatest } from '@/foundation';
import type { ShowingReport } from '../playback.types';

/** Nobody gets far on another device in less. */
const SHORT_PAUSE_MS = 5000;
/** A paused engine still tells of the last moment that it played. */
const SAME_PLACE_SEC = 4;

interface Paused {
  at: number;
  sec: number;
}

/**
 * Who paused here and went on with another device finds that place as soon as this one plays on. A place that was
 * chosen during the pause stays.
 */
export function useFurtherPlace(
  report: ShowingReport | null,
  playing: boolean,
  position: () => number,
  jumpTo: (sec: number) => void,
): void {
  const latest = useLatest({ report, position, jumpTo });
  const paused = useRef<Paused | null>(null);
  useEffect(() => {
    const { report, position } = latest.current;
    if (!playing) {
      paused.current = { at: Date.now(), sec: position() };
      return undefined;
    }
    const before = paused.current;
    paused.current = null;
    if (!before || isRecent(before.at, SHORT_PAUSE_MS)) return undefined;
    if (Math.abs(position() - before.sec) > SAME_PLACE_SEC) return undefined;
    let wanted = true;
    const go = (sec: number | null) => {
      if (wanted && sec !== null) latest.current.jumpTo(sec);
    };
    // Unanswered, the playback goes on from here.
    report?.further?.().then(go, () => {});
    return () => {
      wanted = false;
    };
  }, [playing, latest]);
}

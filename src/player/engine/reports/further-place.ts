import { useEffect, useRef } from 'react';
import { isRecent, useLatest } from '@/foundation';
import type { ShowingReport } from '../playback.types';

/** Nobody gets far on another device in less. */
const SHORT_PAUSE_MS = 5000;
/** A paused engine still tells of the last moment that it played. */
const SAME_PLACE_SEC = 4;
const TOP_PACE = 2;

interface Paused {
  at: number;
  sec: number;
}

/**
 * Who paused here and went on with another device finds that place as soon as this one plays on. A place that was
 * chosen since the pause stays.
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
    const playedAt = Date.now();
    /** Where it was paused, or as far on as it may have played since. */
    const isThere = () => {
      const played = (TOP_PACE * (Date.now() - playedAt)) / 1000;
      const gone = latest.current.position() - before.sec;
      return gone >= -SAME_PLACE_SEC && gone <= SAME_PLACE_SEC + played;
    };
    if (!isThere()) return undefined;
    let wanted = true;
    const go = (sec: number | null) => {
      // Another showing may have begun meanwhile.
      if (wanted && sec !== null && latest.current.report === report && isThere()) latest.current.jumpTo(sec);
    };
    // Unanswered, the playback goes on from here.
    report?.further?.().then(go, () => {});
    return () => {
      wanted = false;
    };
  }, [playing, latest]);
}

import { useEffect, useMemo, useRef, useState } from 'react';
import { AccessibilityInfo, Animated } from 'react-native';
import { useLatest } from '@/foundation';
import { BAR_FADE_MS, BAR_IDLE_MS, pressAllowed } from './stage-rules';

function useScreenReader(): boolean {
  const [on, setOn] = useState(false);
  useEffect(() => {
    let asking = true;
    AccessibilityInfo.isScreenReaderEnabled().then(
      (answer) => asking && setOn(answer),
      () => {},
    );
    const listener = AccessibilityInfo.addEventListener('screenReaderChanged', setOn);
    return () => {
      asking = false;
      listener.remove();
    };
  }, []);
  return on;
}

/** The controls fade while nobody presses anything; the press that brings them back does nothing else. */
export function useBarFade(allowed: boolean) {
  const mayHide = !useScreenReader() && allowed;
  const latest = useLatest(mayHide);
  const [opacity] = useState(() => new Animated.Value(1));
  const [hidden, setHidden] = useState(false);
  const state = useRef({ shown: true, wokeAt: 0, idle: undefined as ReturnType<typeof setTimeout> | undefined });

  const bar = useMemo(() => {
    const now = state.current;
    const show = (shown: boolean) => {
      if (shown === now.shown) return;
      now.shown = shown;
      setHidden(!shown);
      Animated.timing(opacity, { toValue: shown ? 1 : 0, duration: BAR_FADE_MS, useNativeDriver: true }).start();
    };
    const rest = () => {
      clearTimeout(now.idle);
      if (latest.current) now.idle = setTimeout(show, BAR_IDLE_MS, false);
    };
    const wake = (): boolean => {
      const wasHidden = !now.shown;
      if (wasHidden) {
        now.wokeAt = Date.now();
        show(true);
      }
      rest();
      return wasHidden;
    };
    const guard = (action: () => void) => () => {
      if (!pressAllowed(now.shown, now.wokeAt, Date.now())) {
        wake();
        return;
      }
      rest();
      action();
    };
    return { show, rest, wake, guard };
  }, [latest, opacity]);

  useEffect(() => {
    if (!mayHide) bar.show(true);
    bar.rest();
  }, [mayHide, bar]);
  useEffect(() => () => clearTimeout(state.current.idle), []);

  return { opacity, hidden, wake: bar.wake, guard: bar.guard };
}

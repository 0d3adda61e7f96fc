import { useCallback, useEffect, useRef, useState } from 'react';
import type { HintKind } from './page-rules';

const HINT_MS = 4000;

/** The hints come with the page, with every key and with another kind of them, and go by themselves. */
export function useHints(kind: HintKind): { shown: boolean; show: () => void } {
  const [shown, setShown] = useState(true);
  const timer = useRef<ReturnType<typeof setTimeout> | undefined>(undefined);
  const show = useCallback(() => {
    clearTimeout(timer.current);
    setShown(true);
    timer.current = setTimeout(setShown, HINT_MS, false);
  }, []);
  // biome-ignore lint/correctness/useExhaustiveDependencies: another kind of hints is news
  useEffect(show, [show, kind]);
  useEffect(() => () => clearTimeout(timer.current), []);
  return { shown, show };
}

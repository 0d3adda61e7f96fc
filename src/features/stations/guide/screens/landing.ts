import { useCallback, useEffect, useRef, useState } from 'react';
import { useFocusSettled } from '@/kit';
import { useShownEntry } from '@/lounge';

/**
 * The cell that asks for focus: the first one while the viewer hasn't been in the guide since it was last shown, later
 * the one that had focus when something came to lie over the page.
 */
export function useGuideLanding(mayClaim: boolean, firstKey: string | null) {
  const settled = useFocusSettled();
  const [armed, arm] = useShownEntry();
  const last = useRef<string | null>(null);
  const [landing, setLanding] = useState<string | null>(null);
  const now = useRef(settled);
  now.current = settled;
  useEffect(() => {
    if (!settled) setLanding(last.current);
  }, [settled]);
  const enter = useCallback(
    (key: string | null) => {
      arm();
      last.current = key;
      if (now.current) setLanding(null);
    },
    [arm],
  );
  const preferredKey = mayClaim && settled ? (armed ? landing : firstKey) : null;
  return { preferredKey, enter };
}

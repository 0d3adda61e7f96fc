import { useEffect, useState } from 'react';

/** How long a list has to stand still to be at rest. A held key moves on sooner. */
const REST_MS = 150;

/** Tells when a list has come to rest, so that nothing is loaded for what a held key runs past. */
export interface Rest {
  moved: () => void;
  resting: () => boolean;
  /** Called once, at the next rest. */
  onRest: (listener: () => void) => () => void;
}

export function createRest(): Rest {
  let timer: ReturnType<typeof setTimeout> | null = null;
  const waiting = new Set<() => void>();
  return {
    moved() {
      if (timer !== null) clearTimeout(timer);
      timer = setTimeout(() => {
        timer = null;
        const listeners = [...waiting];
        waiting.clear();
        for (const listener of listeners) listener();
      }, REST_MS);
    },
    resting: () => timer === null,
    onRest(listener) {
      waiting.add(listener);
      return () => waiting.delete(listener);
    },
  };
}

/** Whether the list has rested since the element was drawn. */
export function useRested(rest: Rest): boolean {
  const [rested, setRested] = useState(rest.resting);
  useEffect(() => {
    if (rested) return undefined;
    if (!rest.resting()) return rest.onRest(() => setRested(true));
    setRested(true);
    return undefined;
  }, [rest, rested]);
  return rested;
}

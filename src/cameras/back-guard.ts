import { createContext, useContext, useEffect } from 'react';
import { useLatest } from '@/foundation';
import type { BackGuard } from '@/lounge';

/** The host's holder for the back function of the page in front; null outside of the camera mode. */
export const BackGuardContext = createContext<BackGuard | null>(null);

/** Asks the page before the host takes a back press; the handler answers whether it took it. */
export function useBackGuard(handler: () => boolean): void {
  const holder = useContext(BackGuardContext);
  const latest = useLatest(handler);
  useEffect(() => {
    if (!holder) return undefined;
    const guard = () => latest.current();
    holder.current = guard;
    return () => {
      if (holder.current === guard) holder.current = null;
    };
  }, [holder, latest]);
}

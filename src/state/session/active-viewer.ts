import { useCallback, useSyncExternalStore } from 'react';
import { useDeps } from '../deps';
import type { QueryClient } from '../query/cache';
import type { VisitLedger } from './ledger';

/** Changes the active viewer. All cached data then counts as old, and is fetched again when it is next used. */
export function switchViewer(ledger: VisitLedger, cache: QueryClient, viewer: number | null): void {
  if (ledger.snapshot().viewer === viewer) return;
  ledger.setViewer(viewer);
  if (viewer !== null) void cache.invalidateQueries({ refetchType: 'none' });
}

export function useActiveViewer(): { viewer: number | null; setActiveViewer: (viewer: number | null) => void } {
  const { session, queryClient } = useDeps();
  const viewer = useSyncExternalStore(session.admit, () => session.snapshot().viewer);
  const setActiveViewer = useCallback(
    (next: number | null) => switchViewer(session, queryClient, next),
    [session, queryClient],
  );
  return { viewer, setActiveViewer };
}

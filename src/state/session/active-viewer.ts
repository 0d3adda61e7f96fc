import { useCallback, useSyncExternalStore } from 'react';
import { useDeps } from '../deps';
import type { QueryClient } from '../query/cache';
import type { VisitLedger } from './ledger';

/**
 * Has all but the roster fetched again, at once where it is shown. The roster is the same for all viewers: asked for what
 * it has just told, two servers that don't agree on it would be asked without end.
 */
export function refreshLists(cache: QueryClient, refetchType: 'active' | 'none' = 'active'): Promise<void> {
  return cache.invalidateQueries({ refetchType, predicate: ({ queryKey }) => queryKey[0] !== 'viewers' });
}

/** Queries of the new viewer fetch when they are next used. */
export function switchViewer(ledger: VisitLedger, cache: QueryClient, viewer: number | null): void {
  if (ledger.snapshot().viewer === viewer) return;
  ledger.setViewer(viewer);
  if (viewer !== null) void refreshLists(cache, 'none');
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

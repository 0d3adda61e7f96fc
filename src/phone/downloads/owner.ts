import { useCallback, useEffect, useMemo } from 'react';
import { resolveShowing } from '@/player/engine/play-link';
import type { Showing } from '@/player/engine/showing.types';
import { useActiveViewer, useDeps, usePassFrame } from '@/state';
import { stashOwner } from './plans';
import { useStashCoordinator } from './stashes';

/** Whose downloads are shown; null while nobody is signed in. */
export function useStashOwner(): string | null {
  const frame = usePassFrame();
  const host = frame?.hosts.mainApi;
  const user = frame?.username;
  return useMemo(() => (host && user ? stashOwner(host, user) : null), [host, user]);
}

/** Leads from a title to the address of its stream. */
export function useStashResolver(): (showing: Showing) => Promise<string | null> {
  const { client } = useDeps();
  const { viewer } = useActiveViewer();
  return useCallback((showing) => resolveShowing(client.asViewer(viewer), showing), [client, viewer]);
}

/** Downloads of the catalogue without an owner become those of the account that is signed in. */
export function useClaimStashes(): string | null {
  const owner = useStashOwner();
  const manager = useStashCoordinator();
  useEffect(() => {
    if (owner !== null) manager.claim(owner);
  }, [owner, manager]);
  return owner;
}

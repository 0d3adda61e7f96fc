import { useEffect, useSyncExternalStore } from 'react';
import * as z from 'zod/mini';
import { adoptLexicon, dropTokenMembers, flagOn, watchFlags } from '@/foundation';
import { useDeps } from '../deps';
import { mergedMaps } from './kept-setup';
import { backendRoute } from './member-backend';
import type { MemberKit } from './member-kit';
import { quietKeep, quietRead } from './vault';

/** Fetches the service's flags and maps; true when some came. */
export async function syncFlags(kit: Pick<MemberKit, 'agent' | 'vault' | 'site'>): Promise<boolean> {
  const url = backendRoute(kit, 'feature-flags');
  if (!url) return false;
  const wire = z.record(z.string(), z.unknown());
  const reply = dropTokenMembers(await kit.agent.fetchUrl({ method: 'GET', url, quiet: true, wire }));
  const merged = mergedMaps(await quietRead(kit.vault?.wireMaps), reply);
  if (!merged) return false;
  adoptLexicon(reply);
  await quietKeep(kit.vault?.wireMaps, merged);
  return true;
}

export function useFlagsRefresh(enabled: boolean): void {
  const { client, storage, brand } = useDeps();
  useEffect(() => {
    // The stored flags serve until the next try.
    if (enabled) syncFlags({ agent: client, vault: storage, site: brand.siteUrl }).catch(() => {});
  }, [enabled, client, storage, brand]);
}

export function useFlag(name: string): boolean {
  return useSyncExternalStore(watchFlags, () => flagOn(name));
}

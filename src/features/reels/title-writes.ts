import type { QueryClient } from '@/state';
import { detailScope } from './detail-queries';
import type { Restore } from './patches';
import type { ReelKind } from './records.types';

interface Running {
  count: number;
  /** Something must be fetched again once the last write has ended. */
  refetch: boolean;
  /** Two writes have run at the same time. */
  overlapped: boolean;
}

const running = new WeakMap<QueryClient, Map<string, Running>>();

export interface TitleWrite {
  /** Takes the patch back. */
  fail: () => void;
  end: () => void;
}

/**
 * Stops what would overwrite a patch and applies it. A restore puts back what its own write captured, so after a
 * failure beside another write only the service knows the truth; and a first load that was stopped has to be made up
 * for, or its page stays half empty. Both are fetched when the last write on the title has ended.
 */
export async function beginTitleWrite(
  cache: QueryClient,
  kind: ReelKind,
  id: string,
  patch: () => Restore,
): Promise<TitleWrite> {
  const titles = running.get(cache) ?? new Map<string, Running>();
  running.set(cache, titles);
  const key = `${kind}:${id}`;
  const writes = titles.get(key) ?? { count: 0, refetch: false, overlapped: false };
  titles.set(key, writes);
  writes.count += 1;
  if (writes.count > 1) writes.overlapped = true;

  const scope = { queryKey: detailScope(kind, id) };
  const loading = cache
    .getQueryCache()
    .findAll(scope)
    .some(({ state }) => state.data === undefined && state.fetchStatus === 'fetching');
  if (loading) writes.refetch = true;
  await cache.cancelQueries(scope);
  const restore = patch();

  return {
    fail() {
      restore();
      if (writes.overlapped) writes.refetch = true;
    },
    end() {
      writes.count -= 1;
      if (writes.count > 0) return;
      titles.delete(key);
      if (writes.refetch) void cache.refetchQueries({ ...scope, type: 'active' });
    },
  };
}

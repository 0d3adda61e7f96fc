import type { QueryClient } from './cache';
import { isDetailKey } from './keys';

const SEARCH_LEVELS = 5;

function holdsId(value: unknown, id: unknown, levels = SEARCH_LEVELS): boolean {
  if (typeof value !== 'object' || value === null) return false;
  if ((value as { id?: unknown }).id === id) return true;
  return levels > 0 && Object.values(value).some((member) => holdsId(member, id, levels - 1));
}

/** Expires the cached lists that show the record with that id. */
export function expireRostersVisible(client: QueryClient, id: string | number): void {
  for (const { queryKey, state } of client.getQueryCache().getAll())
    if (!isDetailKey(queryKey) && holdsId(state.data, id)) void client.invalidateQueries({ queryKey, exact: true });
}

import type { WireAgent } from '@/foundation';
import { CATALOG_FRESH_MS, type QueryClient, qk, queryOptions } from '@/state';
import { fetchCategories, type TitleKind } from './requests';

export const HUB_SCOPE = {
  recents: 'hub-recents',
  pins: 'hub-pins',
  tallies: 'hub-tallies',
  categories: 'hub-categories',
  shelf: 'hub-shelf',
  find: 'hub-find',
} as const;

/** The lists in which a changed pin shows. */
const PIN_REFRESH_SCOPES = [HUB_SCOPE.recents, HUB_SCOPE.pins, HUB_SCOPE.shelf, HUB_SCOPE.find];

export function categoriesQuery(agent: WireAgent, viewer: number | null, kind: TitleKind) {
  return queryOptions({
    queryKey: qk.list(HUB_SCOPE.categories, { kind, viewer }),
    queryFn: () => fetchCategories(agent.asViewer(viewer), kind),
    staleTime: CATALOG_FRESH_MS,
  });
}

export function refreshAfterPin(client: QueryClient): void {
  for (const scope of PIN_REFRESH_SCOPES) void client.invalidateQueries({ queryKey: qk.all(scope) });
}

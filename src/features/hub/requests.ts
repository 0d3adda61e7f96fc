import { endpointFor, type WireAgent } from '@/foundation';
import {
  type CardKind,
  type CatalogueCard,
  type CatalogueCategory,
  readCategory,
  readShelfReel,
  readShelfSaga,
} from './list-records';
import { CategoryWire, HUB_ROUTES, ReelWire, SagaWire } from './list-wire';

const LANG_QUERY = { use_lang_limits: 0 } as const;

const PIN_ROUTES: Record<CardKind, string> = {
  reel: HUB_ROUTES.pinReel,
  saga: HUB_ROUTES.pinSaga,
  station: HUB_ROUTES.pinStation,
  fixture: HUB_ROUTES.pinFixture,
};

export type TitleKind = 'reel' | 'saga';

export async function setPinned(agent: WireAgent, kind: CardKind, id: string, pinned: boolean): Promise<void> {
  await agent.pushItem({
    route: endpointFor(PIN_ROUTES[kind], encodeURIComponent(id)),
    method: pinned ? 'POST' : 'DELETE',
  });
}

export function fetchCategories(agent: WireAgent, kind: TitleKind): Promise<CatalogueCategory[]> {
  const route = kind === 'reel' ? HUB_ROUTES.reelCategories : HUB_ROUTES.sagaCategories;
  return agent.pullRows({ route: endpointFor(route), wire: CategoryWire, into: readCategory });
}

/** One page of a category's titles, in the service's order. */
export async function fetchCategoryItems(
  agent: WireAgent,
  kind: TitleKind,
  categoryId: number,
  offset: number,
  limit: number,
): Promise<CatalogueCard[]> {
  if (kind === 'reel') {
    const route = endpointFor(HUB_ROUTES.reelsInCategory, categoryId, offset, limit);
    return (await agent.pullBlock({ route, query: LANG_QUERY, wire: ReelWire, into: readShelfReel })).items;
  }
  const route = endpointFor(HUB_ROUTES.sagasInCategory, categoryId, offset, limit);
  return (await agent.pullBlock({ route, query: LANG_QUERY, revision: 'V3', wire: SagaWire, into: readShelfSaga }))
    .items;
}

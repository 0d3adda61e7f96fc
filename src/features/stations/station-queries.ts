import { endpointFor, hostNow, type WireAgent } from '@/foundation';
import { qk, queryOptions } from '@/state';
import type { Station } from './station.types';
import { ListingsWire, readListings, readStation, STATION_ROUTES, StationWire } from './station-wire';

const STATION_SCOPE = { byIds: 'stations-by-ids', listings: 'stations-listings' } as const;

const HOUR_MS = 3600_000;

/** Several ids go out as one part of the path. */
const joined = (ids: readonly string[]) => ids.map(encodeURIComponent).join(',');

export async function fetchStationsByIds(agent: WireAgent, ids: readonly string[]): Promise<Station[]> {
  if (ids.length === 0) return [];
  return agent.pullRows({
    route: endpointFor(STATION_ROUTES.stationsByIds, joined(ids)),
    wire: StationWire,
    into: (row) => readStation(row, hostNow()),
  });
}

async function fetchListingsByIds(agent: WireAgent, ids: readonly string[]): Promise<Station[]> {
  if (ids.length === 0) return [];
  return agent.pullRows({
    route: endpointFor(STATION_ROUTES.listingsByIds, joined(ids)),
    wire: ListingsWire,
    into: (row) => readListings(row, hostNow()),
  });
}

export function stationsByIdsQuery(agent: WireAgent, viewer: number | null, ids: readonly string[]) {
  return queryOptions({
    queryKey: qk.list(STATION_SCOPE.byIds, { ids: [...ids], viewer }),
    queryFn: () => fetchStationsByIds(agent.asViewer(viewer), ids),
    staleTime: Number.POSITIVE_INFINITY,
    gcTime: HOUR_MS,
    enabled: ids.length > 0,
  });
}

export function listingsQuery(agent: WireAgent, viewer: number | null, ids: readonly string[]) {
  return queryOptions({
    queryKey: qk.list(STATION_SCOPE.listings, { ids: [...ids], viewer }),
    queryFn: () => fetchListingsByIds(agent.asViewer(viewer), ids),
    staleTime: HOUR_MS / 12,
    gcTime: HOUR_MS / 6,
    enabled: ids.length > 0,
  });
}

import type { FindFilters } from './filters';
import { type FindChip, type FindGroupKey, groupsUnder, isPagedGroup } from './groups';
import type { FindGroups, FindHit } from './records';

/** A group of results as shown; never empty. */
export interface FindShelf {
  key: FindGroupKey;
  hits: readonly FindHit[];
}

export type FindFace = 'idle' | 'loading' | 'error' | 'none' | 'grid' | 'rails';

export function findCardKey({ kind, id }: Pick<FindHit, 'kind' | 'id'>): string {
  return `find|${kind}|${id}`;
}

export function findShelves(
  groups: FindGroups | undefined,
  query: string,
  filters: FindFilters,
  chip: FindChip,
): FindShelf[] {
  if (!groups) return [];
  return groupsUnder(query, filters)
    .filter((key) => chip === 'all' || chip === key)
    .map((key) => ({ key, hits: groups[key] }))
    .filter(({ hits }) => hits.length > 0);
}

export function findShelfKeys(shelves: readonly FindShelf[]): Partial<Record<FindGroupKey, string[]>> {
  return Object.fromEntries(shelves.map(({ key, hits }) => [key, hits.map(findCardKey)]));
}

/** Whether the shelf's end asks for the next page. */
export function findShelfPages(group: string, more: boolean): boolean {
  return more && isPagedGroup(group);
}

export function findLeadKey(shelves: readonly FindShelf[]): string | null {
  const lead = shelves[0]?.hits[0];
  return lead ? findCardKey(lead) : null;
}

/** The hit that the hero shows: the one picked last while it is still found, else the first. */
export function findHeroPick(picked: FindHit | null, shelves: readonly FindShelf[]): FindHit | null {
  const hits = shelves.flatMap((shelf) => shelf.hits);
  return hits.find(({ kind, id }) => kind === picked?.kind && id === picked.id) ?? hits[0] ?? null;
}

export function findLoungeFace({
  active,
  isLoading,
  isError,
  shelves,
  chip,
}: {
  active: boolean;
  isLoading: boolean;
  isError: boolean;
  shelves: readonly FindShelf[];
  chip: FindChip;
}): FindFace {
  if (!active) return 'idle';
  if (isLoading) return 'loading';
  if (isError) return 'error';
  if (shelves.length === 0) return 'none';
  return chip === 'all' ? 'rails' : 'grid';
}

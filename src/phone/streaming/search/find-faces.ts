import type { FindChip } from '@/features/search/groups';
import type { FindHit } from '@/features/search/records';
import type { FindShelf } from '@/features/search/shelves';

type KindFindFace = 'loading' | 'error' | 'grid' | 'none';

interface Found {
  isLoading: boolean;
  isError: boolean;
  hits?: readonly FindHit[];
}

export function kindFindFace({ isLoading, isError, hits = [] }: Found): KindFindFace {
  if (isLoading) return 'loading';
  if (isError) return 'error';
  return hits.length > 0 ? 'grid' : 'none';
}

/** Rails of everything, or the grid of one kind. */
export function findFace({
  chip,
  rails,
  ...found
}: Found & { chip: FindChip; rails: readonly FindShelf[] }): KindFindFace | 'rails' {
  if (chip !== 'all') return kindFindFace(found);
  const face = kindFindFace({ ...found, hits: rails.flatMap(({ hits }) => hits) });
  return face === 'grid' ? 'rails' : face;
}

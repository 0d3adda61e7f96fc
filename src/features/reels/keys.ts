import { CATALOG_PAGE, type QueryClient, type QueryKey, qk } from '@/state';
import type { ReelKind, TitleRecord } from './records.types';

export const REELS_SCOPE = { reel: 'reels-reel', saga: 'reels-saga', pages: 'reels-pages' } as const;

export const BROWSE_PAGE = CATALOG_PAGE;

export interface BrowseParams {
  kind: ReelKind;
  categoryId: number;
  limit: number;
  viewer: number | null;
}

/** Every viewer's entry of one title. */
export function detailScope(kind: ReelKind, id: string): QueryKey {
  return qk.detail(REELS_SCOPE[kind], id);
}

export function detailKey(kind: ReelKind, viewer: number | null, id: string): QueryKey {
  return [...detailScope(kind, id), viewer];
}

export function pagesKey(params: BrowseParams): QueryKey {
  return qk.list(REELS_SCOPE.pages, params);
}

/** Writes the pin state that a pin change ended with into the cached detail. */
export function settleDetailPin(
  cache: QueryClient,
  kind: ReelKind,
  viewer: number | null,
  id: string,
  pinned: boolean,
): void {
  const key = detailKey(kind, viewer, id);
  const detail = cache.getQueryData<TitleRecord | null>(key);
  if (detail && detail.pinned !== pinned) cache.setQueryData(key, { ...detail, pinned });
}

/** A short page is the last one. */
export function nextPageOffset<T>(
  lastPage: readonly T[],
  pages: readonly (readonly T[])[],
  limit: number,
): number | undefined {
  return lastPage.length < limit ? undefined : pages.reduce((sum, page) => sum + page.length, 0);
}

import {
  type Query,
  type QueryClient,
  type QueryKey,
  useInfiniteQuery as useAnyInfiniteQuery,
  useQuery as useAnyQuery,
  useQueryClient,
} from '@tanstack/react-query';
import { createContext, useContext, useEffect } from 'react';
import { useLatest } from '@/foundation';

/**
 * Tells whether the viewer sees what is drawn here, or soon will. What is covered or far away asks the service for
 * nothing: its data only grows old, and is fetched again when it can be seen. A record and no plain value, so that
 * nothing is drawn anew for it.
 */
export interface OnScreen {
  seen: () => boolean;
  listen: (listener: () => void) => () => void;
}

export const OnScreenContext = createContext<OnScreen>({ seen: () => true, listen: () => () => {} });

/** A part of what is on the screen. */
export function partOfScreen(whole: OnScreen, part: OnScreen): OnScreen {
  return {
    seen: () => whole.seen() && part.seen(),
    listen: (listener) => {
      const stops = [whole.listen(listener), part.listen(listener)];
      return () => {
        for (const stop of stops) stop();
      };
    },
  };
}

interface Options {
  queryKey: QueryKey;
  staleTime?: unknown;
  enabled?: boolean | ((query: Query) => boolean);
}

function useSeen(options: object, client?: QueryClient): never {
  const own = options as Options;
  const onScreen = useContext(OnScreenContext);
  const cache = useQueryClient(client);
  const latest = useLatest(own);
  useEffect(() => {
    let before = onScreen.seen();
    return onScreen.listen(() => {
      const now = onScreen.seen();
      if (now && !before) catchUp(cache, latest.current);
      before = now;
    });
  }, [onScreen, cache, latest]);
  const { enabled = true } = own;
  const asks = (query: Query) => onScreen.seen() && (typeof enabled === 'function' ? enabled(query) : enabled);
  return { ...options, enabled: asks } as never;
}

function catchUp(cache: QueryClient, { queryKey, staleTime }: Options): void {
  const usual = cache.getDefaultOptions().queries?.staleTime;
  const old = (query: Query) => {
    const own = typeof staleTime === 'function' ? staleTime(query) : staleTime;
    const fresh = own ?? usual;
    return query.isStaleByTime(typeof fresh === 'number' || fresh === 'static' ? fresh : 0);
  };
  void cache.refetchQueries({ queryKey, exact: true, predicate: old }, { cancelRefetch: false });
}

export const useQuery = ((options: object, client?: QueryClient) =>
  useAnyQuery(useSeen(options, client), client)) as typeof useAnyQuery;

export const useInfiniteQuery = ((options: object, client?: QueryClient) =>
  useAnyInfiniteQuery(useSeen(options, client), client)) as typeof useAnyInfiniteQuery;

import type { QueryClient } from './cache';

/** Scopes of what the account's other devices may have changed meanwhile: what was watched and pinned, and who watches. */
const SHARED_HEADS: readonly string[] = [
  'hub-recents',
  'hub-pins',
  'hub-tallies',
  'reels-reel',
  'reels-saga',
  'viewers',
];

/** What is shown stays until its news is there; what is out of sight is read when it is seen again. */
export function refreshShared(client: QueryClient): Promise<void> {
  return client.invalidateQueries(
    { predicate: ({ queryKey }) => SHARED_HEADS.includes(String(queryKey[0])) },
    { cancelRefetch: false },
  );
}

import type { KeyStore } from '@/device';
import { hashHex, isRecord } from '@/foundation';
import { createPersistedStore } from '@/state';

const BULLETIN_SEEN_KEY = '@tarn/bulletin-seen';
const SEEN_KEEP = 200;

/** Ids by account, oldest first. */
type Book = Readonly<Record<string, readonly string[]>>;

/** The user name itself isn't stored. */
const holderKey = (username: string) => hashHex(username.trim().toLowerCase()).slice(0, 24);

function reviveBook(stored: unknown): Book {
  if (!isRecord(stored)) return {};
  const lists = Object.entries(stored).filter((entry): entry is [string, unknown[]] => Array.isArray(entry[1]));
  return Object.fromEntries(lists.map(([key, ids]) => [key, ids.filter((id) => typeof id === 'string')]));
}

const added = (ids: readonly string[] = [], more: readonly string[]): string[] =>
  [...ids.filter((id) => !more.includes(id)), ...more].slice(-SEEN_KEEP);

export function makeSeenBook(storage?: KeyStore | null) {
  const store = createPersistedStore<Book>({
    key: BULLETIN_SEEN_KEY,
    initial: {},
    revive: reviveBook,
    merge: (stored, current) => ({
      ...stored,
      ...Object.fromEntries(Object.entries(current).map(([key, ids]) => [key, added(stored[key], ids)])),
    }),
    storage,
  });
  return {
    ...store,
    has: (username: string, id: string) => store.get()[holderKey(username)]?.includes(id) ?? false,
    remember: async (username: string, id: string): Promise<void> => {
      const key = holderKey(username);
      store.set((book) => ({ ...book, [key]: added(book[key], [id]) }));
      await store.ready();
    },
  };
}

/** What each account has dealt with on this device. */
export const bulletinSeen = makeSeenBook();

import { useMemo, useSyncExternalStore } from 'react';
import { type MemberKit, memberKitOf, useDeps } from '@/state';
import { activeEntry, type MemberEntry, readMemberBook, watchMemberBook } from './member-book';

export function useMemberKit(): MemberKit {
  const deps = useDeps();
  return useMemo(() => memberKitOf(deps), [deps]);
}

interface ActiveMember {
  account: MemberEntry | null;
  loaded: boolean;
}

export function useActiveMember(): ActiveMember {
  const book = useSyncExternalStore(watchMemberBook, readMemberBook);
  return useMemo(() => ({ account: activeEntry(book), loaded: book.loaded }), [book]);
}

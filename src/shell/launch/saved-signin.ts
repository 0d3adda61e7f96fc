import { useCallback, useEffect, useState } from 'react';
import { signIn } from '@/cameras/member-book';
import { type MemberKit, type SavedSignin, useDeps } from '@/state';

/** The saved sign-in, read anew for each page that wants it; undefined while it is being read. */
export function useSavedSignin(wanted: string | boolean): SavedSignin | null | undefined {
  const { storage } = useDeps();
  const [saved, setSaved] = useState<SavedSignin | null | undefined>(undefined);
  const [wasWanted, setWasWanted] = useState(wanted);
  if (wasWanted !== wanted) {
    // Forgotten during the draw, or the form would first come up with the sign-in of an earlier account.
    setWasWanted(wanted);
    setSaved(undefined);
  }
  useEffect(() => {
    if (!wanted) return undefined;
    let reading = true;
    storage.signin.read().then(
      (record) => reading && setSaved(record ?? null),
      () => reading && setSaved(null),
    );
    return () => {
      reading = false;
    };
  }, [wanted, storage]);
  return saved;
}

/** Keeps a sign-in for the next time; one that can't be stored still counts. */
function useKeepSignin(): (signin: SavedSignin) => void {
  const { storage } = useDeps();
  return useCallback((signin) => void Promise.resolve(storage.signin.keep(signin)).catch(() => {}), [storage]);
}

/** Signs in and keeps what was typed for the next time; false when it was refused. */
export function useCredentialSignin(kit: MemberKit) {
  const keep = useKeepSignin();
  return useCallback(
    async (username: string, password: string) => {
      const outcome = await signIn(kit, username, password);
      if (outcome !== 'ok' && outcome !== 'offline') return false;
      // As typed, since the form begins with it next time.
      keep({ username, password });
      return true;
    },
    [kit, keep],
  );
}

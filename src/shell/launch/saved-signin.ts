import { useCallback, useEffect, useState } from 'react';
import { signIn } from '@/cameras/member-book';
import { type MemberKit, type SavedSignin, useDeps } from '@/state';

/** The saved sign-in, read anew whenever nobody is signed in; undefined while it is being read. */
export function useSavedSignin(signedOut: boolean): SavedSignin | null | undefined {
  const { storage } = useDeps();
  const [saved, setSaved] = useState<SavedSignin | null | undefined>(undefined);
  const [wasSignedOut, setWasSignedOut] = useState(signedOut);
  if (wasSignedOut !== signedOut) {
    // Forgotten during the draw, or the form would first come up with the sign-in of an earlier account.
    setWasSignedOut(signedOut);
    setSaved(undefined);
  }
  useEffect(() => {
    if (!signedOut) return undefined;
    let wanted = true;
    storage.signin.read().then(
      (record) => wanted && setSaved(record ?? null),
      () => wanted && setSaved(null),
    );
    return () => {
      wanted = false;
    };
  }, [signedOut, storage]);
  return saved;
}

/** Signs in and keeps what was typed for the next time; false when it was refused. */
export function useCredentialSignin(kit: MemberKit) {
  const { storage } = useDeps();
  return useCallback(
    async (username: string, password: string) => {
      const outcome = await signIn(kit, username, password);
      if (outcome !== 'ok' && outcome !== 'offline') return false;
      // Kept as typed; a sign-in that can't be stored still counts.
      void Promise.resolve(storage.signin.keep({ username, password })).catch(() => {});
      return true;
    },
    [kit, storage],
  );
}

import { useEffect, useState } from 'react';
import { AppState } from 'react-native';
import { isUnplugged, watchReach } from '@/foundation';
import { Resend } from './resend';

/**
 * For a picture that fails by itself, as a stream does: a new `take` by the rule of `Resend` until one shows something.
 * Whoever draws it says how each take went.
 */
export function useRetake() {
  const [take, setTake] = useState(0);
  const [ways] = useState(() => {
    let lost = false;
    /** Waits for the outcome of a take. */
    let told: ((shown: boolean) => void) | null = null;
    const settle = (shown: boolean) => {
      lost = !shown;
      const tell = told;
      told = null;
      tell?.(shown);
      return tell !== null;
    };
    const line = { isOffline: isUnplugged, admit: watchReach, appState: AppState };
    const resend = new Resend(async () => {
      if (!lost) return true;
      setTake((now) => now + 1);
      return new Promise<boolean>((done) => {
        told = done;
      });
    }, line);
    return {
      shown: () => void settle(true),
      failed: () => {
        if (!settle(false)) resend.later();
      },
      /** There is a reason to hope: what is lost doesn't wait any longer. */
      now: () => {
        if (lost) resend.now();
      },
      stop: () => {
        settle(true);
        resend.stop();
      },
    };
  });
  useEffect(() => ways.stop, [ways]);
  return { take, ...ways };
}

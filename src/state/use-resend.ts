import { useCallback, useEffect, useRef } from 'react';
import { AppState } from 'react-native';
import { isUnplugged, useLatest, watchReach } from '@/foundation';
import { Resend } from './resend';

/**
 * Sends what waits as the element appears, and goes on by the rule of `Resend` until `attempt` answers that nothing is
 * left. Answers the function for a viewer's change: it sends at once, or once the viewer pauses.
 */
export function useResend(attempt: () => Promise<boolean>): (quietMs?: number) => void {
  const newest = useLatest(attempt);
  const resend = useRef<Resend>(null);
  useEffect(() => {
    const mine = new Resend(() => newest.current(), { isOffline: isUnplugged, admit: watchReach, appState: AppState });
    resend.current = mine;
    mine.now();
    return () => mine.stop();
  }, [newest]);
  return useCallback((quietMs) => resend.current?.now(quietMs), []);
}

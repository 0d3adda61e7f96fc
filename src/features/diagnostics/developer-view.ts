import { useEffect, useSyncExternalStore } from 'react';
import { admitDebugInsights, debugInsightsOn, setDebugInsights } from '@/foundation';
import { roamPrefs } from '@/state';

export const useDevView = (): boolean => useSyncExternalStore(admitDebugInsights, debugInsightsOn);

/** Keeps the developer view in step with the account's preference. */
export function useDevViewFollow(): void {
  useEffect(() => {
    const follow = () => setDebugInsights(roamPrefs.global().devView);
    follow();
    return roamPrefs.subscribe(follow);
  }, []);
}

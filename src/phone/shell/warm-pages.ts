import { useEffect } from 'react';
import { LAYERS } from './layers';
import { TABS, tabKeys } from './tabs';
import { warmPlayer } from './warm-player';

/** The first screen has its requests and its pictures by then. */
const WARM_PAGES_MS = 1500;

function warmPages(): void {
  for (const key of tabKeys()) TABS[key].page?.page.warm();
  LAYERS.reel?.page.warm();
  LAYERS.saga?.page.warm();
  warmPlayer();
}

/** Loads what the next taps will need, so that they are answered at once. */
export function useWarmPages(): void {
  useEffect(() => {
    const timer = setTimeout(warmPages, WARM_PAGES_MS);
    return () => clearTimeout(timer);
  }, []);
}

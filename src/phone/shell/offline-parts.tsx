import { useEffect } from 'react';
import { useIsUnplugged } from '@/state';
import { isPlayable } from '../downloads/stash-items';
import { useStashFact } from '../downloads/stashes';
import { LAYERS } from './layers';
import { unpluggedPage } from './unplugged-page';
import { warmPlayer } from './warm-player';

/** Loads what a finished download needs while there is a line: without one it wouldn't come. Draws nothing. */
export function OfflineParts() {
  const kept = useStashFact((items) => (items.some(isPlayable) ? 'kept' : null));
  const unplugged = useIsUnplugged();
  useEffect(() => {
    if (!kept || unplugged) return;
    warmPlayer();
    LAYERS.stashes.page.warm();
    unpluggedPage.warm();
  }, [kept, unplugged]);
  return null;
}

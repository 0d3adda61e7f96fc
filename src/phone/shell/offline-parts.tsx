import { useEffect } from 'react';
import { device } from '@/device';
import { useIsUnplugged } from '@/state';
import { isPlayable } from '../downloads/stash-items';
import { useStashFact } from '../downloads/stashes';
import { LAYERS } from './layers';
import { projectorPage } from './player-slot';
import { unpluggedPage } from './unplugged-page';

/** Loads what a finished download needs while there is a line: without one it wouldn't come. Draws nothing. */
export function OfflineParts() {
  const kept = useStashFact((items) => (items.some(isPlayable) ? 'kept' : null));
  const unplugged = useIsUnplugged();
  useEffect(() => {
    if (!kept || unplugged) return;
    projectorPage.warm();
    LAYERS.stashes?.page.warm();
    unpluggedPage.warm();
    device().video.warmUp?.();
  }, [kept, unplugged]);
  return null;
}

import type { BulletinQueue } from '@/features/account/bulletins/state';
import { useLaunchAtStart } from '@/features/stations/launch-at-start';
import { useStartLanding } from '@/state';
import type { PhoneHost } from './host.types';
import type { PhoneLayer, PhoneTab } from './layers.types';
import { START_TAB } from './tabs';

interface StartupProps {
  tab: PhoneTab;
  /** The page on top. */
  over: PhoneLayer | undefined;
  bulletins: BulletinQueue;
  host: PhoneHost;
}

/** Lands on the tab where the viewer wants to start, and plays the viewer's launch station. */
export function PhoneStartup({ tab, over, bulletins, host }: StartupProps): null {
  useStartLanding('phone', (key) => {
    // The viewer has moved on.
    if (over || tab !== START_TAB) return false;
    host.land(key);
    return true;
  });
  useLaunchAtStart({
    held: bulletins.current !== null || over?.name === 'multiview' || over?.name === 'viewers',
    settling: bulletins.pending,
    play: ({ id, name }) => host.playStation({ id, name }),
  });
  return null;
}

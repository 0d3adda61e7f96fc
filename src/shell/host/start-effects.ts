import type { LoungeRoute, RailKey } from '@/features/routes.types';
import { useLaunchAtStart } from '@/features/stations/launch-at-start';
import { stationPlayRoute } from '@/features/stations/showings';
import { useStartLanding } from '@/state';
import { START_SECTION } from './sections';

/** Lands on the viewer's start section and starts the viewer's launch station. */
export function PassLoungeStartup({
  active,
  held,
  settling,
  land,
  push,
}: {
  active: RailKey;
  held: boolean;
  settling: boolean;
  land: (key: RailKey) => void;
  push: (route: LoungeRoute) => void;
}): null {
  useStartLanding('tv', (key: RailKey) => {
    // The viewer has moved on.
    if (active !== START_SECTION) return false;
    land(key);
    return true;
  });
  useLaunchAtStart({ held, settling, play: (station) => push(stationPlayRoute(station)) });
  return null;
}

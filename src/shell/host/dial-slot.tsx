import type { DialRenderer } from '@/player/screens/channel-dial';
import { Late, latePage } from '../late-page';
import { LayerBoundary } from '../page-boundary';

export const stationDial = latePage(() => import('@/features/stations/dial/screens/station-dial'));

/** Always the same function: another one would draw the player again. */
export const drawStationDial: DialRenderer = (handover) => (
  <LayerBoundary onFall={handover.close}>
    <Late page={stationDial} {...handover} />
  </LayerBoundary>
);

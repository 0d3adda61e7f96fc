import type { DialRenderer } from '@/player/screens/channel-dial';
import { Late, latePage } from '../late-page';

export const stationDial = latePage(() => import('@/features/stations/dial/screens/station-dial'));

/** Always the same function: another one would draw the player again. */
export const drawStationDial: DialRenderer = (handover) => <Late page={stationDial} {...handover} />;

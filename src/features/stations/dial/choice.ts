import type { ShowingAiring, StationShowing } from '@/player/engine/showing.types';
import { onAirOf } from '../showings';
import type { DialCell } from './strip';

/** Where a cell stands. */
interface CellPlace {
  /** On the station that plays. */
  current: boolean;
  /** It is what its station has on, as far as that is known. */
  anchor: boolean;
}

export type DialChoice =
  | { step: 'stay' }
  | { step: 'switch'; to: StationShowing }
  | { step: 'rerun'; of: StationShowing; airing: ShowingAiring; backTo: StationShowing };

/** What can be replayed of a cell, or null when a press plays its station live. */
function replayOf(cell: DialCell | null, { current, anchor }: CellPlace): ShowingAiring | null {
  const [airing] = cell ? onAirOf([cell.airing]) : [];
  if (!cell || airing?.rerunId === undefined || cell.phase === 'next') return null;
  // When all that is known of another station is over, the viewer still zaps to what it has on now.
  if (!current && (cell.phase === 'now' || anchor)) return null;
  return airing;
}

export function replayTag(cell: DialCell | null, place: CellPlace): 'rerun' | 'fromTop' | null {
  if (!replayOf(cell, place)) return null;
  return cell?.phase === 'past' ? 'rerun' : 'fromTop';
}

/** What a press does; after a replay the viewer returns to the station that played before. */
export function dialChoice(
  cell: DialCell | null,
  playing: StationShowing,
  target: StationShowing,
  place: CellPlace,
): DialChoice {
  const airing = replayOf(cell, place);
  if (airing) return { step: 'rerun', of: place.current ? playing : target, airing, backTo: playing };
  return place.current ? { step: 'stay' } : { step: 'switch', to: target };
}

import type { FocusNode } from '@/kit';
import type { LoungeSpots, SpotPlace } from '@/lounge';
import { RailSpot } from './kept-state';

/** Moves focus and tells whether it could. */
export type FocusMove = () => boolean;

/** Where focus is and where it can be sent: read at the moment of a press, without waiting for a draw. */
export class FocusPlaces {
  spot: SpotPlace = 'content';
  /** The active section tab. */
  tabs: FocusNode | null = null;
  /** The active row of the side rail. */
  rail: FocusNode | null = null;
  readonly railSpot = new RailSpot();
  /** Filled by the rail shell. */
  readonly toContent: { current: FocusMove | null } = { current: null };

  /** What the content and the rail report to. */
  readonly spots: LoungeSpots = {
    tabs: (node) => {
      this.tabs = node;
    },
    spot: (place) => {
      this.spot = place;
      this.railSpot.set(place === 'rail');
    },
  };

  readonly keepRail = (node: FocusNode | null): void => {
    this.rail = node;
  };
}

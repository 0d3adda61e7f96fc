import { useEffect, useRef } from 'react';
import { useWindowDimensions, View } from 'react-native';
import { type LoungeFeatured, useInFront } from '@/lounge';
import { STATION_RAIL_ESTIMATE } from './browse-layout';

export interface RailRenewalProps {
  /** Fetches the rail again if it has aged; always the same function. */
  renew: () => void;
  /** Tells when the viewer has moved. */
  moves: Pick<LoungeFeatured<never>, 'subscribe'>;
}

/**
 * Lets a rail look for news once after each time that the page was away: at once when it is in sight or next to it,
 * else when the viewer comes near. An element of its own, so that no card is drawn for the page's coming and going.
 */
export function RailRenewal({ renew, moves }: RailRenewalProps) {
  const inFront = useInFront();
  const { height } = useWindowDimensions();
  const place = useRef<View>(null);
  const due = useRef(false);
  useEffect(() => {
    if (!inFront) due.current = true;
    if (!inFront || !due.current) return undefined;
    const look = () => {
      if (!due.current) return;
      place.current?.measureInWindow((_x, y) => {
        if (y < -2 * STATION_RAIL_ESTIMATE || y > height + STATION_RAIL_ESTIMATE) return;
        due.current = false;
        renew();
      });
    };
    look();
    return moves.subscribe(look);
  }, [inFront, height, renew, moves]);
  return <View ref={place} collapsable={false} />;
}

import { useEffect, useState } from 'react';
import { hostNow } from '@/foundation';
import { AIRING_TICK_MS, airingAt, airingShare } from './showing';
import type { ShowingAiring } from './showing.types';

/** The programme on air and how much of it has passed. */
export function useOnAir(airings: readonly ShowingAiring[] | null | undefined): {
  airing: ShowingAiring | null;
  share: number | null;
} {
  const [now, setNow] = useState(hostNow);
  useEffect(() => {
    if (!airings?.length) return;
    const look = () => setNow(hostNow());
    look();
    const timer = setInterval(look, AIRING_TICK_MS);
    return () => clearInterval(timer);
  }, [airings]);
  const airing = airingAt(airings, now);
  return { airing, share: airingShare(airing, now) };
}

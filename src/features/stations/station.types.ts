import type { ShowingAiring } from '@/player/engine/showing.types';

/** What the other areas read of a live station. */
export interface Station {
  id: string | number;
  name: string;
  logoUrl?: string | null;
  airings?: ShowingAiring[];
}

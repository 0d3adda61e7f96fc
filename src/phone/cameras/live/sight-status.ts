import { SIGHT_COPY, VIEW_COPY } from '@/cameras/copy';
import type { Sight } from '@/cameras/sights.types';

/** What a camera does, for a chip beside its name. */
export function sightStatus({ settings }: Pick<Sight, 'settings'>): { key: string; tone: 'sleep' | 'rec' | 'live' } {
  if (settings.sleep) return { key: SIGHT_COPY.sleeping, tone: 'sleep' };
  if (settings.record) return { key: SIGHT_COPY.recording, tone: 'rec' };
  return { key: VIEW_COPY.live, tone: 'live' };
}

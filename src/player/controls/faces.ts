import type { IconName } from '@/kit';
import type { PickKind } from '../engine/tracks/picks.types';
import type { EdgePill } from './live-edge';

/** The pictures on the keys over a playback. */
export const PICK_FACES: Record<PickKind, IconName> = {
  voice: 'sliders',
  script: 'list',
  grade: 'speed',
  pace: 'fast-forward',
};

export const EDGE_FACES: Record<EdgePill, IconName> = { top: 'clock', live: 'broadcast' };

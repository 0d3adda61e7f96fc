import type { RailKey } from '@/features/routes.types';
import type { RailRow } from './rail-shell';

/** Where the host starts and where "back" climbs to: the home section, once it is there. */
export const START_SECTION: RailKey = 'reels';

/** The sections that can be opened. A later feature adds its row here and its slot beside the others. */
export const RAIL_ROWS: readonly RailRow[] = [
  { key: 'reels', icon: 'film', label: 'qd7azl8h' },
  { key: 'prefs', icon: 'gear', label: 'q4byyl7v' },
];

export function offersSection(key: RailKey): boolean {
  return RAIL_ROWS.some((row) => row.key === key);
}

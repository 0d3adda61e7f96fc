import type { Showing } from '@/player/engine/showing.types';
import type { MultiviewEntry } from './multiview/entry.types';
import type { ReelKind } from './reels/records.types';
import type { RerunStation } from './stations/records.types';

/** The sections of the side rail; "devlogs" opens the developer log, "find" is the search row. */
export type RailKey = 'hub' | 'pins' | 'stations' | 'reels' | 'glimpses' | 'prefs' | 'devlogs' | 'find';

/** One route above the rail sections. */
export type LoungeRoute =
  | { name: 'reel'; id: string }
  | { name: 'saga'; id: string }
  | { name: 'chapters'; sagaId: string }
  | { name: 'reels-grid'; kind: ReelKind; categoryId: number }
  | { name: 'station-reruns'; station: RerunStation }
  | { name: 'fixture'; id: string }
  | { name: 'sport-board'; sportId: number; sportName: string }
  | { name: 'seats' }
  | { name: 'recruit' }
  | { name: 'multiview'; entry: MultiviewEntry }
  | { name: 'projector'; showing: Showing };

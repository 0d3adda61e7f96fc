import type { LoungeRoute, RailKey } from '@/features/routes.types';
import type { RerunStation } from '@/features/stations/records.types';
import type { DeskStart } from '@/phone/streaming/viewers/desk.types';

/** The bottom tabs. What the television keeps in its side rail is here a part of one of them. */
export type PhoneTab = Extract<RailKey, 'hub' | 'stations' | 'reels' | 'glimpses' | 'pins' | 'prefs'>;

/** One page above the tabs; most are those of the television. */
export type PhoneLayer =
  | LoungeRoute
  | { name: 'listings'; station: RerunStation }
  | { name: 'viewers'; start: DeskStart }
  | { name: 'stashes' }
  | { name: 'send-to-lounge' };

type PlayerLayer = Extract<PhoneLayer, { name: 'projector' }>;
export type PageLayer = Exclude<PhoneLayer, PlayerLayer>;

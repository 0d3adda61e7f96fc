import type { IconName } from '@/kit';
import { EDGE_FACES, PICK_FACES } from '@/player/controls/faces';
import type { EdgePill } from '@/player/controls/live-edge';
import type { SettingKind } from '@/player/controls/pick-dialogs';

/** Sizes of the player's keys, in steps of the grid. */
export const TRANSPORT = { key: 13, play: 18, keyMargin: 4, topKey: 10 } as const;

/** How far above the bottom the cue button stands, with the controls and without them. */
export const CUE_LIFT = { up: 34, down: 8 } as const;

export const cueLift = (lifted: boolean): number => (lifted ? CUE_LIFT.up : CUE_LIFT.down);

export const pickFace = (kind: SettingKind, icon: IconName): IconName => (kind === 'doze' ? icon : PICK_FACES[kind]);

export const edgeFace = (pill: EdgePill): IconName => EDGE_FACES[pill];

export const roundFace = (icon: IconName): IconName => (icon === 'cast' ? 'display' : icon);

/** A live programme's way back to its start stands with its bar. */
export const edgeSpot = (pill: EdgePill, live: boolean): 'bar' | 'row' => (pill === 'top' && live ? 'bar' : 'row');

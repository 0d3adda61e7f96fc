import { MULTIVIEW_WORDS } from '../copy';
import type { TileMode } from '../layout';

export type TileMenuKey = 'full' | 'exitFull' | 'change' | 'move' | 'player' | 'layout' | 'remove' | 'mute';

export interface TileMenuFacts {
  /** A tile has the whole screen. */
  full: boolean;
  mode: TileMode;
  muted: boolean;
  count: number;
}

export function tileMenuKeys({ full, count }: TileMenuFacts): TileMenuKey[] {
  const several = !full && count > 1;
  return [
    full ? 'exitFull' : 'full',
    'change',
    ...(several ? (['move'] as const) : []),
    'player',
    ...(several ? (['layout'] as const) : []),
    'remove',
    'mute',
  ];
}

/** The text key of an entry: layout and sound say what they would change to. */
export function tileMenuWord(key: TileMenuKey, { mode, muted }: TileMenuFacts): string {
  if (key === 'layout') return mode === 'grid' ? MULTIVIEW_WORDS.spotlight : MULTIVIEW_WORDS.grid;
  if (key === 'mute') return muted ? MULTIVIEW_WORDS.soundOn : MULTIVIEW_WORDS.muteAll;
  return MULTIVIEW_WORDS[key];
}

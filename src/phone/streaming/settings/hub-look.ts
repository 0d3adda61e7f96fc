import type { Palette } from '@/kit';

/** In steps of the palette's grid. */
const STEPS = {
  edge: 4,
  headTop: 1,
  headBelow: 3,
  backGap: 2,
  backPad: 1,
  backGlyph: 7,
  backSlop: 2,
  introTop: 1,
  blockTop: 5,
  glyph: 5,
  avatar: 11,
  cardPad: 3,
  nameGap: 3,
  nameEnd: 2,
  tallyX: 5,
  tallyTop: 3,
  tallyBelow: 1,
  tallyTap: 1,
  hintTop: 2,
  hubFloor: 12,
  picksFloor: 8,
} as const;

/** The gaps and sizes of the phone's settings. */
export function hubLook({ spacing }: Pick<Palette, 'spacing'>): Record<keyof typeof STEPS, number> {
  const sizes = Object.entries(STEPS).map(([name, steps]) => [name, spacing(steps)]);
  return Object.fromEntries(sizes) as Record<keyof typeof STEPS, number>;
}

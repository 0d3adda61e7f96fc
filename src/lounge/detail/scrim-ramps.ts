import { tintWithAlpha } from '@/kit/palette/brand-colors';

/** A place along the gradient and the scrim colour's alpha there, both from 0 to 1. */
type ScrimStop = readonly [position: number, alpha: number];
export type ScrimRamp = readonly ScrimStop[];
export type ScrimDirection = 'right' | 'down' | 'up';

const TOWARDS: Record<ScrimDirection, string> = { right: 'to right', down: 'to bottom', up: 'to top' };

/** Clear above, fading into the page at the bottom edge. */
export const SPOTLIGHT_FADE: ScrimRamp = [
  [0, 0],
  [0.55, 0],
  [1, 1],
];
/** Solid behind the texts on the left, clear at the right edge. */
export const SPOTLIGHT_SIDE: ScrimRamp = [
  [0, 1],
  [0.4, 0.98],
  [0.7, 0.55],
  [1, 0],
];
export const DETAIL_SIDE: ScrimRamp = [
  [0, 1],
  [0.45, 1],
  [0.75, 0.6],
  [1, 0],
];

/** The gradient as a background image. */
export function scrimRamp(color: string, stops: ScrimRamp, direction: ScrimDirection): string {
  const painted = stops.map(
    ([position, alpha]) => `${tintWithAlpha(color, alpha)} ${Math.round(position * 1000) / 10}%`,
  );
  return `linear-gradient(${[TOWARDS[direction], ...painted].join(', ')})`;
}

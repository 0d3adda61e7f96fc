/** "media" lies over the video; "bar" is thinner and square. */
export type GlideLook = 'bar' | 'media';

interface GlideKnob {
  width: number;
  height: number;
  /** Puts the middle of the knob on its place. */
  marginLeft: number;
  round: boolean;
}

const KNOBS = {
  media: { rest: [14, 14], held: [20, 20] },
  bar: { rest: [4, 18], held: [6, 26] },
} as const;

export function glideKnob(look: GlideLook, gliding: boolean): GlideKnob {
  const [width, height] = KNOBS[look === 'media' ? look : 'bar'][gliding ? 'held' : 'rest'];
  return { width, height, marginLeft: -width / 2, round: look === 'media' };
}

/** The share of a bar that lies under a finger. */
export function glideShare(x: number, width: number, cap = 1): number {
  return width > 0 ? Math.max(0, Math.min(x / width, cap)) : 0;
}

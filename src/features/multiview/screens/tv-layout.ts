import { type TileFrame, type TileMode, tileFrames } from '../layout';

export const SIDE = 32;
const TOP = 72;
const BOTTOM = 32;
const GAP = 16;
export const ADD_BAR_H = 88;

/** The logo in a row of the picker. */
export const PICKER_LOGO_W = 96;
export const PICKER_LOGO_H = 54;
export const PICKER_ROW_H = 86;

interface StageInput {
  count: number;
  mode: TileMode;
  /** The place of the tile that has the whole screen. */
  full: number | null;
  screen: { width: number; height: number };
  /** The bar under the tiles is shown. */
  bar: boolean;
}

interface StageLayout {
  /** On the screen, in the order of the tiles. */
  frames: readonly TileFrame[];
  /** The room that the tiles have. */
  area: TileFrame;
}

export function stageLayout({ count, mode, full, screen: { width, height }, bar }: StageInput): StageLayout {
  if (full !== null) {
    const area = { x: 0, y: 0, w: width, h: height };
    return { frames: tileFrames({ count, mode, box: area, form: 'lounge', gap: 0, full }).frames, area };
  }
  const h = height - TOP - BOTTOM - (bar ? ADD_BAR_H + GAP : 0);
  const area = { x: SIDE, y: TOP, w: width - 2 * SIDE, h };
  const { frames } = tileFrames({ count, mode, box: area, form: 'lounge', gap: GAP });
  return { frames: frames.map((frame) => ({ ...frame, x: frame.x + SIDE, y: frame.y + TOP })), area };
}

/** How much a tile grows that is carried to another place. A large one stays on the screen with its ring. */
export const liftedBy = (width: number, ring: number): number => Math.min(1.05, 1 + (2 * (SIDE - ring)) / width);

export const addBarTop = ({ area }: StageLayout): number => area.y + area.h + GAP;

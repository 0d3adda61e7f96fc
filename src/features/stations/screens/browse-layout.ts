import type { Palette } from '@/kit';

// Sizes are units of the television's stage.

export const STATION_CARD_W = 226;
export const STATION_TILE_H = 126;
/** Around the name that stands in for a missing logo. */
export const STATION_TILE_PAD = 15;
const LOGO_INSET = 13;
export const STATION_LOGO_W = STATION_CARD_W - 2 * LOGO_INSET;
export const STATION_LOGO_H = STATION_TILE_H - 2 * LOGO_INSET;
/** About how high a rail of stations is. */
export const STATION_RAIL_ESTIMATE = 270;
export const RAILS_AT_START = 4;

export const NOW_IMAGE_W = 340;
export const NOW_IMAGE_H = 191;
export const NOW_BAR_H = 8;
/** Under the picture: the bar and the times at its ends. */
const NOW_PROGRESS_BLOCK_H = 50;
/** The page's controls lie above the hero's columns. */
export const HERO_COLUMN_TOP = 120;
const HERO_GAP = 64;
export const BROWSE_HERO_H = HERO_COLUMN_TOP + NOW_IMAGE_H + NOW_PROGRESS_BLOCK_H + HERO_GAP;

/** Two lines under a tile, so that a short name leaves its row as high as a long one. */
export const nameBlockHeight = (fontSize: number) => 2.6 * fontSize;

/** The tile over the name. */
export const stationCardHeight = ({ spacing, typography }: Pick<Palette, 'spacing' | 'typography'>) =>
  STATION_TILE_H + spacing(2) + nameBlockHeight(typography.body.fontSize);

import type { Palette } from '@/kit';

// Sizes are units of the television's stage.

export const RERUN_CARD_W = 226;
export const RERUN_LOGO = 72;
/** About how high a rail is. */
export const RERUN_RAIL_ESTIMATE = 285;
export const RAILS_AT_START = 4;

export function shelfHeroHeight(windowHeight: number): number {
  return Math.max(220, Math.round(windowHeight * 0.15) + 70);
}

/** The logo over two lines of text. */
export function rerunCardHeight({ spacing, typography }: Pick<Palette, 'spacing' | 'typography'>): number {
  const lines = typography.body.lineHeight + typography.caption.lineHeight;
  return Math.round(2 * spacing(3) + RERUN_LOGO + spacing(2) + lines);
}

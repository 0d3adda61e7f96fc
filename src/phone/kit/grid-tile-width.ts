/** Posters side by side in each grid of the phone. */
export const CARD_GRID_COLUMNS = 3;
/** In steps of the palette's grid. */
export const GRID_SIDE = 3;
export const GRID_GAP = 1;

/** The width of one tile, whole points. */
export function gridTileWidth(width: number, side: number, gap: number, columns: number = CARD_GRID_COLUMNS): number {
  const count = Math.max(1, Math.floor(columns));
  return Math.max(0, Math.floor((width - 2 * side - gap * (count - 1)) / count));
}

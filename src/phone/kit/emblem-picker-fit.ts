/** Room around an emblem in its cell. */
const EMBLEM_FRAME = 8;

/** How many emblems lie side by side, the side of their cells, and theirs. */
export function emblemPickerFit(width: number, side: number, gap: number, smallest = 80, fewest = 4) {
  const perRow = Math.max(fewest, Math.floor((width - 2 * side + gap) / (smallest + gap)));
  const box = Math.max(0, Math.floor((width - 2 * side - gap * (perRow - 1)) / perRow));
  return { perRow, box, tile: Math.max(0, box - EMBLEM_FRAME) };
}

/** With what multiview opens: the tile to show, or a notice that the set is full. */
export interface MultiviewEntry {
  stationId?: string | number;
  full?: boolean;
}

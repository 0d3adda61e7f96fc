import type { Showing } from '../engine/showing.types';

/** The showings beside the playing one, and the words on their keys. */
export interface ShowingNeighbours {
  prev: Showing | null;
  next: Showing | null;
  label: (showing: Showing) => string;
}

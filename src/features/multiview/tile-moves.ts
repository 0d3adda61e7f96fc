import { type Direction, neighbour, type TileFrame } from './layout';
import type { TileIds } from './tile-set';

/** One tile on its way through the layout. */
export interface MoveState {
  id: string;
  origin: TileIds;
  /** The order as it stands now. */
  ids: TileIds;
}

export function startMove(shown: TileIds, id: string): MoveState | null {
  return shown.includes(id) ? { id, origin: [...shown], ids: [...shown] } : null;
}

/** `frames` are those of the present order. */
export function moveStep(move: MoveState, frames: readonly TileFrame[], direction: Direction): MoveState {
  const from = move.ids.indexOf(move.id);
  const to = neighbour(frames, from, direction);
  const other = to === null ? undefined : move.ids[to];
  if (to === null || other === undefined) return move;
  return { ...move, ids: move.ids.map((id, place) => (place === from ? other : place === to ? move.id : id)) };
}

export const dropMove = ({ ids }: MoveState): string[] => [...ids];
export const cancelMove = ({ origin }: MoveState): string[] => [...origin];

/** The tile under a point; null over none, and over its own place. */
export function dropIndex(
  frames: readonly TileFrame[],
  { x, y }: { x: number; y: number },
  own: number,
): number | null {
  const index = frames.findIndex((frame) => {
    return x >= frame.x && x <= frame.x + frame.w && y >= frame.y && y <= frame.y + frame.h;
  });
  return index < 0 || index === own ? null : index;
}

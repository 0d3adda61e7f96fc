import { groupSightsByRoom } from '@/cameras/rooms';
import type { Sight } from '@/cameras/sights.types';
import { gridRows } from './sight-format';

const ROOM_COLUMNS = 2;

export type RoomRow =
  | { key: string; kind: 'room'; room: string | null; count: number }
  /** `first` is the number of its first camera on the whole page. */
  | { key: string; kind: 'cameras'; first: number; sights: readonly (Sight | null)[] };

/** The rooms one below the other, each with its cameras in rows. */
export function roomRows(cameras: readonly Sight[]): RoomRow[] {
  let before = 0;
  return groupSightsByRoom(cameras).flatMap(({ room, sights }): RoomRow[] => {
    const start = before + 1;
    before += sights.length;
    // A room may be called like anything, so its name comes last.
    const key = (part: string | number) => `${part}/${room === null ? '' : `/${room}`}`;
    return [
      { key: key('room'), kind: 'room', room, count: sights.length },
      ...gridRows(sights, ROOM_COLUMNS).map(
        (row, index): RoomRow => ({
          key: key(index),
          kind: 'cameras',
          first: start + index * ROOM_COLUMNS,
          sights: row,
        }),
      ),
    ];
  });
}

import type { Seat } from '../accounts.ts';

const HOUR = 3_600_000;
const DAY = 24 * HOUR;

/** Devices on which the demo account is signed in beside this one. */
export function startSeats(now = Date.now()): Seat[] {
  const seat = (id: number, name: string, lastSeen: number | null, more: Partial<Seat> = {}): Seat => ({
    id,
    name,
    uuid: `seat-${id}`,
    lastSeen,
    place: ['Lisora', 'Demo'],
    ...more,
  });
  return [
    seat(1, 'Bedroom television', now - HOUR),
    seat(2, 'Tablet', now - DAY),
    seat(3, '', now - 7 * DAY),
    seat(4, 'Kitchen television', null, { place: null }),
    seat(5, 'Projector that won’t let go', now - 30 * DAY, { stays: true }),
  ];
}

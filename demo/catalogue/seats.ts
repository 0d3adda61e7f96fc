import type { Seat } from '../accounts.ts';

const DAY = 86_400_000;

/** Devices on which the demo account is signed in beside a television and a phone: an account has five. */
export function startSeats(now = Date.now()): Seat[] {
  const seat = (id: number, name: string, lastSeen: number, more: Partial<Seat> = {}): Seat => ({
    id,
    name,
    uuid: `seat-${id}`,
    lastSeen,
    place: ['Lisora', 'Demo'],
    ...more,
  });
  return [
    seat(1, 'Tablet', now - DAY),
    seat(2, '', now - 7 * DAY, { place: null }),
    seat(3, 'Projector that won’t let go', now - 30 * DAY, { stays: true }),
  ];
}

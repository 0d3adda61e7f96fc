import type { CategoryChoice } from '@/features/stations/category-choice';
import type { Sort } from '@/features/stations/queries';
import type { Airing } from '@/features/stations/records.types';
import type { DayWords, RerunOrder } from '@/features/stations/reruns/days';
import { localDayKey } from '@/foundation';
import type { PickOption } from '@/phone/kit/pick-option.types';

/** Stations on a page, each with its whole guide. */
export const STATION_PAGE_SIZE = 50;

/** The key of the entry that asks for earlier days. */
export const MORE_DAYS = '__more__';

export const flipSort = (sort: Sort): Sort => (sort === 'asc' ? 'desc' : 'asc');
export const flipOrder = (order: RerunOrder): RerunOrder => (order === 'newest' ? 'oldest' : 'newest');
export const orderAsSort = (order: RerunOrder): Sort => (order === 'oldest' ? 'asc' : 'desc');

/** The chosen category while it is offered, else the first. */
export function landedCategory(selected: CategoryChoice, candidates: readonly number[]): number | null {
  return selected !== 'all' && candidates.includes(selected) ? selected : (candidates[0] ?? null);
}

export function onAirAt({ startsAt, endsAt }: Airing, nowMs: number): boolean {
  return startsAt !== null && startsAt <= nowMs && (endsAt === null || endsAt > nowMs);
}

/** The programmes by time, below the key of the day on which they begin. What is on stands below today's. */
export function belowDays<Timed extends { startsAt: number }>(
  upcoming: readonly Timed[],
  nowMs: number,
  zone: DayWords['zone'],
): (Timed | string)[] {
  let last = '';
  return upcoming.flatMap((entry) => {
    const day = localDayKey(Math.max(entry.startsAt, nowMs), zone);
    if (day === last) return [entry];
    last = day;
    return [day, entry];
  });
}

/** The rows of the day picker; the last one asks for earlier days, where there are any. */
export function dayOptions(
  days: readonly { day: string }[],
  labelOf: (day: string) => string,
  earlier: { label: string; busy: boolean } | null,
): PickOption[] {
  const listed = days.map(({ day }) => ({ key: day, label: labelOf(day) }));
  return earlier ? [...listed, { key: MORE_DAYS, label: earlier.label, disabled: earlier.busy }] : listed;
}

import { z } from 'zod';
import type { Airing, Station } from './station.types';

export const STATION_ROUTES = { stationsByIds: 'ze2hsj39rf', listingsByIds: 'ze43havw1j' } as const;

const STATION_FIELDS = { pinned: 'zke4mtubdn', rerunId: 'zki2xcly9k' } as const;

/** How far before and after the present the listings of a playing station reach. */
const LISTINGS_REACH_MS = 24 * 3600_000;

const text = z.string().nullish();

const AiringWire = z.looseObject({
  title: text,
  desc: text,
  start: text,
  stop: text,
  image: text,
  [STATION_FIELDS.rerunId]: z.number().nullish(),
});

const airings = z.array(AiringWire.nullable()).nullish();

export const StationWire = z.looseObject({
  id: text,
  name: text,
  logo: text,
  [STATION_FIELDS.pinned]: z.boolean().nullish(),
  now: z.record(z.string(), AiringWire.nullable()).nullish(),
  full: airings,
});

export const ListingsWire = z.looseObject({ id: text, full: airings });

type AiringRow = z.infer<typeof AiringWire> | null;

/** Year to second without separators, then perhaps a zone. */
const COMPACT_STAMP = /^(\d{4})(\d\d)(\d\d)(\d\d)(\d\d)(\d\d)\s*(?:Z|([+-])(\d\d)(\d\d))?$/;

/** The time of a listing in milliseconds, or null when it can't be read. */
export function listingTime(value: string | null | undefined): number | null {
  const stamp = value?.trim();
  if (!stamp) return null;
  const [whole, year, month, day, hour, minute, second, sign, zoneHours, zoneMinutes] = COMPACT_STAMP.exec(stamp) ?? [];
  if (!whole) {
    const parsed = Date.parse(stamp);
    return Number.isNaN(parsed) ? null : parsed;
  }
  const zone = (Number(zoneHours ?? 0) * 60 + Number(zoneMinutes ?? 0)) * (sign === '-' ? -60_000 : 60_000);
  return Date.UTC(Number(year), Number(month) - 1, Number(day), Number(hour), Number(minute), Number(second)) - zone;
}

const clean = (value: string | null | undefined) => value?.trim() || null;

function readAiring(row: AiringRow): Airing | null {
  if (!row || (!row.title && !row.start)) return null;
  return {
    title: row.title ?? '',
    about: clean(row.desc),
    still: clean(row.image),
    startsAt: listingTime(row.start),
    endsAt: listingTime(row.stop),
    rerunId: (row[STATION_FIELDS.rerunId] as number | null | undefined) ?? null,
  };
}

/** Sorted by their start; with `aroundMs` only those that touch the time around it. */
export function readAirings(rows: readonly AiringRow[] | null | undefined, aroundMs?: number): Airing[] {
  const read = (rows ?? []).map(readAiring).filter((airing) => airing !== null);
  const near = read.filter(({ startsAt, endsAt }) => {
    const start = startsAt ?? endsAt;
    const end = endsAt ?? startsAt;
    if (aroundMs === undefined || start === null || end === null) return true;
    return end >= aroundMs - LISTINGS_REACH_MS && start <= aroundMs + LISTINGS_REACH_MS;
  });
  return near.sort((one, other) => (one.startsAt ?? 0) - (other.startsAt ?? 0));
}

/** What is on, else what began last. */
export function liveAiring(sorted: readonly Airing[], nowMs: number): Airing | null {
  const begun = sorted.filter(({ startsAt }) => startsAt !== null && startsAt <= nowMs);
  return begun.find(({ endsAt }) => endsAt !== null && endsAt > nowMs) ?? begun.at(-1) ?? null;
}

export function readStation(row: z.infer<typeof StationWire>, nowMs: number): Station | null {
  if (!row.id) return null;
  const full = readAirings(row.full);
  const single =
    full.length > 0
      ? null
      : (Object.values(row.now ?? {})
          .map(readAiring)
          .find(Boolean) ?? null);
  return {
    id: row.id,
    name: row.name ?? '',
    logo: clean(row.logo),
    pinned: row[STATION_FIELDS.pinned] === true,
    onNow: single ?? liveAiring(full, nowMs),
    airings: single ? [single] : full,
  };
}

/** The listings of a station alone. */
export function readListings(row: z.infer<typeof ListingsWire>, nowMs: number): Station | null {
  if (!row.id) return null;
  const near = readAirings(row.full, nowMs);
  return { id: row.id, name: '', logo: null, pinned: false, onNow: liveAiring(near, nowMs), airings: near };
}

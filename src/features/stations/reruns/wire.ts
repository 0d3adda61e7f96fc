import * as z from 'zod/mini';
import { innerRows, trimmedIn, wireField } from '@/foundation';
import type { Rerun, RerunCategory, RerunDay, RerunStation } from '../records.types';
import { FIELD, listingTime } from '../wire';

const { text, number } = wireField;

export const RerunStationWire = z.looseObject({ id: text, name: text, logo: text });

export const RerunCategoryWire = z.looseObject({
  [FIELD.categoryId]: number,
  [FIELD.categoryName]: text,
  channels: innerRows(RerunStationWire),
});

const RerunWire = z.looseObject({
  id: number,
  title: text,
  description: text,
  image: text,
  [FIELD.startTime]: text,
  [FIELD.stopTime]: text,
  [FIELD.playId]: number,
});

export const RerunDayWire = z.looseObject({ date: text, records: innerRows(RerunWire) });

const WALL_TIME = /^(\d{4}-\d\d-\d\d)[ T](\d\d:\d\d)(:\d\d)?$/;

/** The time of a past programme. A date and time without a zone are meant in UTC. */
export function rerunTime(value: string | null | undefined): number | null {
  const [whole, date, time, seconds] = WALL_TIME.exec(value?.trim() ?? '') ?? [];
  return listingTime(whole ? `${date}T${time}${seconds ?? ':00'}Z` : value);
}

export function readRerunStation(row: z.infer<typeof RerunStationWire>): RerunStation | null {
  return row.id ? { id: row.id, name: row.name ?? '', logo: trimmedIn(row.logo) } : null;
}

export function readRerunCategory(row: z.infer<typeof RerunCategoryWire>): RerunCategory | null {
  const id = row[FIELD.categoryId] as number | null | undefined;
  if (id == null) return null;
  return {
    id,
    name: (row[FIELD.categoryName] as string | null | undefined) ?? '',
    stations: (row.channels ?? []).map(readRerunStation).filter((station) => station !== null),
  };
}

function readRerun(row: z.infer<typeof RerunWire>): Rerun | null {
  const playId = row[FIELD.playId] as number | null | undefined;
  if (row.id == null || playId == null) return null;
  return {
    id: row.id,
    playId,
    title: row.title ?? '',
    about: trimmedIn(row.description),
    still: trimmedIn(row.image),
    startsAt: rerunTime(row[FIELD.startTime] as string | null),
    endsAt: rerunTime(row[FIELD.stopTime] as string | null),
  };
}

/** Newest first. */
export function readRerunDay(row: z.infer<typeof RerunDayWire>): RerunDay | null {
  const reruns = (row.records ?? []).map(readRerun).filter((rerun) => rerun !== null);
  if (!row.date && reruns.length === 0) return null;
  reruns.sort((one, other) => (other.startsAt ?? 0) - (one.startsAt ?? 0));
  return { day: row.date ?? '', reruns };
}

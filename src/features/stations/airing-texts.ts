import { clockText, NO_CLOCK } from '@/state';
import type { Airing } from './records.types';

/** Writes a time of day; screens hand in the viewer's clock. */
export type ClockFormat = (time: number | null) => string;

export interface AiringTimes {
  from: string;
  /** Null while the end isn't known. */
  to: string | null;
}

type Spanned = Pick<Airing, 'startsAt' | 'endsAt'>;

const DEVICE_CLOCK = { timeFormat: '24h', timeZone: '', autoTimeZone: true } as const;

/** Hours and minutes by the device's own clock. */
export const clockLabel: ClockFormat = (time) => clockText(time, DEVICE_CLOCK, { am: '', pm: '' });

export function airingTimes(airing: Spanned | null | undefined, format: ClockFormat = clockLabel): AiringTimes | null {
  if (!airing || airing.startsAt === null) return null;
  return { from: format(airing.startsAt), to: airing.endsAt === null ? null : format(airing.endsAt) };
}

export function airingRangeText(times: AiringTimes | null): string {
  if (!times) return '';
  return times.to === null ? times.from : `${times.from} – ${times.to}`;
}

/** Title and times in one line; the fallback stands for a missing title. */
export function onNowLine(airing: Airing | null | undefined, fallback: string, format: ClockFormat = clockLabel) {
  const title = airing?.title.trim() || fallback;
  const times = airingTimes(airing, format);
  return times ? `${title} · ${times.from} – ${times.to ?? NO_CLOCK}` : title;
}

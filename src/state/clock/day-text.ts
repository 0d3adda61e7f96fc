import { useCallback } from 'react';
import { useTextsLanguage, wallClock } from '@/foundation';
import { type ClockStyle, type Moment, momentMs, useClockStyle, zoneOfStyle } from './clock-text';

const DAY_MS = 86_400_000;
const SHORT_DAY = { weekday: 'short', day: 'numeric', month: 'short', timeZone: 'UTC' } as const;

type PluralBand = 'one' | 'few' | 'many';

/** Whole days since the epoch, by the calendar of the zone. */
export function calendarDay(ms: number, zoneMinutes?: number | null): number {
  return Math.floor(wallClock(ms, zoneMinutes).getTime() / DAY_MS);
}

/** The form of a counted text. */
export function pluralBand(locale: string, count: number): PluralBand {
  if (locale.split(/[-_]/, 1)[0]?.toLowerCase() !== 'ru') return count === 1 ? 'one' : 'many';
  const ones = count % 10;
  const teens = count % 100;
  if (ones === 1 && teens !== 11) return 'one';
  return ones >= 2 && ones <= 4 && (teens < 12 || teens > 14) ? 'few' : 'many';
}

/** Kept, because making one costs a television more than all else on a page of dates. */
const formats = new Map<string, Intl.DateTimeFormat>();

function formatFor(locale: string): Intl.DateTimeFormat {
  let format = formats.get(locale);
  if (!format) {
    try {
      format = new Intl.DateTimeFormat(locale, SHORT_DAY);
    } catch {
      // The platform doesn't take the locale; its own one still gives a date.
      format = new Intl.DateTimeFormat(undefined, SHORT_DAY);
    }
    formats.set(locale, format);
  }
  return format;
}

/** Short weekday, day and short month; empty for what holds no time. */
export function dayText(value: Moment, style: Pick<ClockStyle, 'autoTimeZone' | 'timeZone'>, locale: string): string {
  const ms = momentMs(value);
  return ms === null ? '' : formatFor(locale).format(wallClock(ms, zoneOfStyle(style)));
}

/** Days as the active viewer's calendar has them, in the interface language. */
export function useDayText(): (value: Moment) => string {
  const locale = useTextsLanguage();
  const style = useClockStyle();
  return useCallback((value: Moment) => dayText(value, style, locale), [style, locale]);
}

import { expect, test } from 'vitest';
import { type ClockStyle, clockText, timeZoneLabel, zoneOffsetMinutes } from './clock-text';
import { calendarDay, dayText, pluralBand } from './day-text';
import { listingsTextBucket, listingsTextScale, scaledType } from './listings-text';

const MARKS = { am: 'am', pm: 'pm' };
const at = (time: string) => Date.parse(`2026-01-05T${time}Z`);
const style = (timeFormat: ClockStyle['timeFormat'], timeZone?: string): ClockStyle => ({
  timeFormat,
  timeZone: timeZone ?? 'GMT+9:00',
  autoTimeZone: timeZone === undefined,
});

test.each([
  ['GMT+5:30', 330],
  [' gmt - 3 ', -180],
  ['GMT+14', 840],
  ['GMT+0:00', 0],
  ['GMT-0:00', 0],
  ['GMT+15', null],
  ['GMT+1:60', null],
  ['GMT+1:5', null],
  ['GMT+1:00:00', null],
  ['UTC+1', null],
  ['GMT', null],
  [undefined, null],
])('zone %s lies %s minutes east', (text, minutes) => {
  expect(zoneOffsetMinutes(text)).toBe(minutes);
});

test('a clock follows the zone and the format', () => {
  expect(clockText(at('22:30'), style('24h', 'GMT+3:00'), MARKS)).toBe('01:30');
  expect(clockText(new Date(at('22:30')), style('12h', 'GMT+3:00'), MARKS)).toBe('1:30 am');
  expect(clockText('2026-01-05T12:05Z', style('12h', 'GMT+0:00'), MARKS)).toBe('12:05 pm');
  expect(clockText(at('00:00'), style('12h', 'GMT+0:00'), MARKS)).toBe('12:00 am');
  expect(clockText(new Date(2026, 0, 5, 7, 5), style('24h'), MARKS)).toBe('07:05');
  expect([null, undefined, 'soon', Number.NaN, 8.64e15].map((value) => clockText(value, style('24h'), MARKS))).toEqual(
    Array(5).fill('--:--'),
  );
  expect(clockText(null, style('24h'), MARKS, '')).toBe('');
});

test('a day belongs to the zone', () => {
  const late = at('22:30');
  expect(calendarDay(late, 180)).toBe(calendarDay(late, 0) + 1);
  expect(calendarDay(new Date(2026, 0, 5, 0, 1).getTime())).toBe(
    calendarDay(new Date(2026, 0, 5, 23, 59).getTime(), null),
  );
  expect(dayText(late, style('24h', 'GMT+0:00'), 'en')).toBe('Mon, Jan 5');
  expect(dayText(late, style('24h', 'GMT+3:00'), 'en')).toBe('Tue, Jan 6');
  expect(dayText(late, style('24h', 'GMT+3:00'), 'ru')).toBe('вт, 6 янв.');
  expect(dayText(new Date(2026, 0, 5), style('24h'), 'not a locale')).toContain('5');
  expect(['soon', 1e20, -8.64e15].map((value) => dayText(value, style('24h'), 'en'))).toEqual(['', '', '']);
});

test('counted texts have the forms of their language', () => {
  const bands = (locale: string, counts: number[]) => [...new Set(counts.map((count) => pluralBand(locale, count)))];
  expect(bands('ru-RU', [1, 21, 101])).toEqual(['one']);
  expect(bands('RU_ru', [2, 3, 4, 22])).toEqual(['few']);
  expect(bands('ru', [0, 5, 11, 12, 14, 111, 112])).toEqual(['many']);
  expect([bands('en', [1]), bands('en', [0, 2, 3, 21])]).toEqual([['one'], ['many']]);
});

test('listings text grows with the chosen size', () => {
  expect([14, 14.5, 16, 18, 19, 0, Number.NaN].map(listingsTextBucket)).toEqual([14, 18, 18, 18, 24, 18, 18]);
  expect([24, 0].map(listingsTextScale)).toEqual([24 / 18, 1]);
  expect(scaledType({ fontSize: 14, lineHeight: 20 }, 24 / 18)).toEqual({ fontSize: 19, lineHeight: 27 });
  expect(timeZoneLabel('GMT+5:30', (key) => `<${key}>`)).toBe('<q75pgs9j>');
  expect(timeZoneLabel('GMT+7:00', (key) => `<${key}>`)).toBe('GMT+7:00');
});

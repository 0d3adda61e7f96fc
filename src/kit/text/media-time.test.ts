import { expect, test } from 'vitest';
import { formatTime } from './media-time';

test.each([
  [5, '0:05'],
  [65.9, '1:05'],
  [600, '10:00'],
  [3600, '1:00:00'],
  [3725, '1:02:05'],
  [36000, '10:00:00'],
  [-1, '0:00'],
  [Number.NaN, '0:00'],
])('%d seconds read %s', (seconds, text) => {
  expect(formatTime(seconds)).toBe(text);
});

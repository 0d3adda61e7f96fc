import { afterEach, expect, test, vi } from 'vitest';
import { NotSettledFault } from './faults';
import { HostBook } from './host-book';
import { hostNow, hostSkewMs, noteHostDate, resetHostClock, untilAlignedTick } from './host-clock';

afterEach(() => {
  vi.useRealTimers();
  resetHostClock();
});

test('builds addresses on the present hosts', () => {
  const book = new HostBook('backend.site.test');
  expect(book.apiUrl('/films', { page: 2, q: null })).toBe('https://backend.site.test/api/films?page=2');
  expect(book.apiUrl('films', { q: null })).toBe('https://backend.site.test/api/films');
  book.aim('Main.test', { storage: 'files.test', proxy: '' });
  expect(book.subUrl('storage', '/a b', { 'q&': 'x &é' })).toBe('https://files.test/a b?q%26=x%20%26%C3%A9');
  expect(book.hostFor('proxy')).toBe('proxy.Main.test');
  book.rewind();
  expect(book.subUrl('storage', 'a')).toBe('https://storage.backend.site.test/a');
});

test('owns its hosts and what stands under the main one', () => {
  const book = new HostBook('');
  book.aim('Main.test', { storage: 'files.test' });
  const asked = ['main.TEST', 'FILES.test', 'a.main.test', 'notmain.test', 'a.files.test', ''];
  expect(asked.map((host) => book.owns(host))).toEqual([true, true, true, false, false, false]);
});

test('without a main host there are no addresses', () => {
  const book = new HostBook('');
  expect(() => book.apiUrl('films')).toThrow(NotSettledFault);
  expect(() => book.subUrl('storage', 'a')).toThrow(NotSettledFault);
  expect([book.subUrlOrNull('storage', 'a'), book.hostFor('storage'), book.owns('')]).toEqual([null, null, false]);
});

const SERVED = Date.UTC(2026, 0, 5, 12);
const STAMP = new Date(SERVED).toUTCString();

test.each([
  [20_000, undefined, 0],
  [30_000, undefined, 0],
  [31_000, undefined, 31_000],
  [-31_000, undefined, -31_000],
  [31_000, ' 5 ', 36_000],
  [31_000, '5s', 31_000],
  [31_000, '-5', 31_000],
])('a reply %i ms ahead with the age %j sets the clock by %i ms', (ahead, age, skew) => {
  const middle = SERVED - ahead;
  noteHostDate(STAMP, middle - 200, middle + 200, age);
  expect(hostSkewMs()).toBe(skew);
});

test('the clock keeps its last measurement until the next', () => {
  vi.useFakeTimers({ now: SERVED - 60_000 });
  noteHostDate(STAMP, Date.now());
  noteHostDate('soon', Date.now());
  noteHostDate(null, Date.now());
  expect(hostNow()).toBe(SERVED);
  noteHostDate(STAMP, SERVED, SERVED);
  expect(hostSkewMs()).toBe(0);
});

test('the next whole multiple of a period is never now', () => {
  expect([120_000, 121_000, -1000].map((now) => untilAlignedTick(now, 60_000))).toEqual([60_000, 59_000, 1000]);
});

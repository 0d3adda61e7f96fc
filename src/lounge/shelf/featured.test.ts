import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { createLoungeFeatured, FEATURED_SETTLE_MS } from './featured';

beforeEach(() => vi.useFakeTimers());
afterEach(() => vi.useRealTimers());

const [a, b, c] = [{ title: 'a' }, { title: 'b' }, { title: 'c' }];

function followed() {
  const store = createLoungeFeatured<{ title: string }>();
  const heard = vi.fn();
  store.subscribe(heard);
  return { store, heard };
}

test('the hero follows once focus has come to rest, and only to another card', () => {
  const { store, heard } = followed();
  store.set(a);
  vi.advanceTimersByTime(FEATURED_SETTLE_MS - 1);
  store.set(b);
  vi.advanceTimersByTime(FEATURED_SETTLE_MS - 1);
  expect(store.get()).toBeNull();
  vi.advanceTimersByTime(1);
  store.set(b);
  vi.advanceTimersByTime(FEATURED_SETTLE_MS);
  expect([store.get(), heard.mock.calls.length]).toEqual([b, 1]);
  store.set(c);
  store.clear();
  vi.runAllTimers();
  expect([store.get(), heard.mock.calls.length]).toEqual([null, 2]);
});

test('a seed lands at once where nothing is featured or about to be', () => {
  const { store } = followed();
  store.set(a);
  store.seed(b);
  expect(store.get()).toBeNull();
  vi.runAllTimers();
  store.seed(b);
  expect(store.get()).toBe(a);
  store.clear();
  store.seed(c);
  expect(store.get()).toBe(c);
});

import { afterEach, expect, test, vi } from 'vitest';
import { SecondLook } from './second-look';

afterEach(() => vi.useRealTimers());

test('a write is remembered for a moment, and not until a clock that was set back has caught up', async () => {
  vi.useFakeTimers({ now: 100_000 });
  const look = new SecondLook<string>();
  look.after('first', async () => {});
  await vi.advanceTimersByTimeAsync(4000);
  look.after('second', async () => {});
  expect(look.recent()).toEqual(['first', 'second']);
  await vi.advanceTimersByTimeAsync(2000);
  expect(look.recent()).toEqual(['second']);
  vi.setSystemTime(1000);
  expect(look.recent()).toEqual([]);
});

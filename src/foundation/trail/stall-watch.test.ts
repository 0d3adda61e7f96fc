import { afterEach, expect, test, vi } from 'vitest';
import { clearCrumbs, getCrumbs } from './crumbs';
import { installStallWatch, notifyFreezeAppState, stopStallWatch } from './stall-watch';

afterEach(() => {
  stopStallWatch();
  vi.useRealTimers();
});

test('stalls leave crumbs, 20 at most, and a pause leaves none', () => {
  vi.useFakeTimers({ now: 0 });
  clearCrumbs();
  installStallWatch();
  /** The next tick comes late by this much. */
  const stall = (ms: number) => {
    vi.setSystemTime(Date.now() + ms);
    vi.advanceTimersByTime(1000);
  };
  const told = () => getCrumbs().map(({ msg }) => msg);

  stall(2999);
  expect(told()).toEqual([]);
  stall(3000);
  stall(60_000);
  expect(told()).toEqual(['event thread stalled {"forMs":3000}', 'timer gap, likely backgrounded {"forMs":60000}']);

  notifyFreezeAppState(false);
  stall(5000);
  vi.setSystemTime(Date.now() + 5000);
  notifyFreezeAppState(true);
  vi.advanceTimersByTime(1000);
  expect(told()).toHaveLength(2);

  for (let more = 0; more < 19; more += 1) stall(4000);
  expect(told()).toHaveLength(20);
  expect(told().at(-1)).toBe('event thread stalled {"forMs":4000,"note":"reporting limit hit","worstMs":60000}');
});

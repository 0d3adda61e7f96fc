import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { type FoldItem, foldBands, foldExitsRight, foldSeam, foldTracker } from './fold-rail';

const items = ['a', 'b', 'c', 'd'].map((key): FoldItem => ({ key, icon: 'play', label: key }));

test.each([
  [
    'two bands are joined and end at the lowest row',
    ['c', 'd'],
    [['c', 'b']],
    [
      ['d', 'd'],
      ['b', 'c'],
    ],
  ],
  [
    'one row on the floor leads up and stays',
    ['d'],
    [['d', 'c']],
    [
      ['d', 'd'],
      ['c', 'd'],
    ],
  ],
  ['all on the floor', ['a', 'b', 'c', 'd'], [], [['d', 'd']]],
  ['none on the floor', ['x'], [], [['d', 'd']]],
])('%s', (_, floor, up, down) => {
  const seam = foldSeam(foldBands(items, floor));
  expect([...seam.up]).toEqual(up);
  expect([...seam.down]).toEqual(down);
});

beforeEach(() => {
  vi.useFakeTimers();
});
afterEach(() => {
  vi.useRealTimers();
});

test('the rail opens where focus rests and folds after it has left', () => {
  const onOpen = vi.fn();
  const tracker = foldTracker(onOpen);
  const step = () => {
    tracker.leave();
    tracker.enter();
  };
  tracker.leave();
  tracker.enter();
  vi.advanceTimersByTime(100);
  tracker.leave();
  vi.advanceTimersByTime(100);
  expect(onOpen).not.toHaveBeenCalled();

  tracker.enter();
  vi.advanceTimersByTime(149);
  expect(onOpen).not.toHaveBeenCalled();
  vi.advanceTimersByTime(1);
  expect(onOpen).toHaveBeenLastCalledWith(true);
  step();
  vi.advanceTimersByTime(1000);
  expect(onOpen).toHaveBeenCalledTimes(1);

  tracker.leave();
  vi.advanceTimersByTime(249);
  expect(onOpen).toHaveBeenCalledTimes(1);
  vi.advanceTimersByTime(1);
  expect(onOpen).toHaveBeenLastCalledWith(false);
});

test('a press folds at once and nothing that was pending opens it again', () => {
  const onOpen = vi.fn();
  const tracker = foldTracker(onOpen);
  tracker.enter();
  tracker.shut();
  expect(onOpen.mock.calls).toEqual([[false]]);
  vi.advanceTimersByTime(1000);
  expect(onOpen).toHaveBeenCalledTimes(1);
  tracker.leave();
  tracker.dispose();
  expect(vi.getTimerCount()).toBe(0);
});

test('right leaves the rail only from within it, and not from what lies over it', () => {
  const right = { eventType: 'right', eventKeyAction: 1 };
  expect(foldExitsRight(right, true)).toBe(true);
  expect(foldExitsRight(right, false)).toBe(false);
  expect(foldExitsRight({ eventType: 'left', eventKeyAction: 1 }, true)).toBe(false);
});

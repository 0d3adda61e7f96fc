import { beforeEach, expect, test, vi } from 'vitest';
import { IDLE_MS, IdleChrome } from './idle-chrome';

beforeEach(() => {
  vi.useFakeTimers();
  return () => vi.useRealTimers();
});

test('the controls go six seconds after the last key, but not while they are held', () => {
  const chrome = new IdleChrome();
  vi.advanceTimersByTime(10 * IDLE_MS);
  expect(chrome.shown.now()).toBe(true);
  chrome.hold(false);
  vi.advanceTimersByTime(IDLE_MS - 1);
  chrome.key('right');
  vi.advanceTimersByTime(IDLE_MS - 1);
  chrome.key('menu');
  expect(chrome.shown.now()).toBe(true);
  vi.advanceTimersByTime(1);
  expect(chrome.shown.now()).toBe(false);

  chrome.quietSelect(true);
  chrome.key('select');
  expect(chrome.shown.now()).toBe(false);
  chrome.key('up');
  expect(chrome.shown.now()).toBe(true);
});

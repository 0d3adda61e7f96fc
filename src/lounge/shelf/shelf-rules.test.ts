import { expect, test } from 'vitest';
import { keptTabs, pickerFocusTarget, railsToMount } from './shelf-rules';

test('rails are drawn as far as the window reaches and one more, and stay', () => {
  expect([
    railsToMount(0, 1080, 386, 10, 0),
    railsToMount(800, 1080, 386, 10, 4),
    railsToMount(0, 1080, 386, 10, 7),
    railsToMount(9999, 1080, 386, 3, 0),
    railsToMount(0, 1080, 386, 0, 4),
    railsToMount(600, 540, 285, 10, 4),
  ]).toEqual([4, 6, 7, 3, 0, 5]);
});

test('the pages picked last stay, the newest first', () => {
  expect([
    keptTabs(['saga', 'reel'], 'reruns', 2),
    keptTabs(['saga', 'reel'], 'reel', 2),
    keptTabs(['saga'], 'reruns', 0),
  ]).toEqual([['reruns', 'saga'], ['reel', 'saga'], ['reruns']]);
});

test('a picker opens on what is selected, while it is still there', () => {
  expect([
    pickerFocusTarget([1, 2], 2, true),
    pickerFocusTarget([1, 2], 9, true),
    pickerFocusTarget([1, 2], 'all', false),
    pickerFocusTarget([], 'all', false),
  ]).toEqual([2, 'all', 1, null]);
});

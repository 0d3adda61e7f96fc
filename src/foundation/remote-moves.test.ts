import { expect, test } from 'vitest';
import { countsAsPress, pressedArrow, remoteMove, swipedArrow } from './remote-moves';

test.each([
  // type, action, counts as a press, move
  ['select', 0, false, null],
  ['select', 1, true, null],
  ['left', 0, false, null],
  ['left', 1, true, 'left'],
  ['longRight', 0, true, 'right'],
  ['longRight', 1, false, null],
  ['longSelect', 0, true, null],
  ['swipeUp', undefined, true, 'up'],
  ['focus', 1, false, null],
  [undefined, 1, false, null],
] as const)('%s with key action %s', (type, action, counts, move) => {
  expect(countsAsPress(type, action)).toBe(counts);
  expect(remoteMove(type, action)).toBe(move);
});

test('a pressed arrow is no swipe, and a swipe no press', () => {
  expect([pressedArrow('up', 1), swipedArrow('up'), pressedArrow('swipeUp'), swipedArrow('swipeUp')]).toEqual([
    'up',
    null,
    null,
    'up',
  ]);
});

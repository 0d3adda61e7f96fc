import { expect, test } from 'vitest';
import { deepTints, emblemInitial, emblemTintIndex, keyTintIndex, plateTint } from './emblem-tints';

test('the tints are deep colours spread around the wheel', () => {
  expect(deepTints()).toHaveLength(8);
  expect(new Set(deepTints()).size).toBe(8);
  expect(deepTints()[0]).toBe('#28384D');
  expect([deepTints(1), deepTints(0)]).toEqual([['#28384D'], []]);
});

test('a viewer and a station always get the same tint', () => {
  expect([1, 2, 3, 4, 5, 6, 7, 8, 0].map((id) => emblemTintIndex(id))).toEqual([5, 2, 7, 4, 1, 6, 3, 1, 0]);
  expect([9, -3, 3.9, '12', undefined, null, 'x'].map((id) => emblemTintIndex(id))).toEqual([6, 7, 7, 5, 0, 0, 0]);
  expect(['a', 'ab', '1', '  ', null].map((key) => keyTintIndex(key))).toEqual([2, 0, 2, 0, 0]);
  expect(keyTintIndex('\u{1F600}')).toBe((7 * 31 + 0x1f600) % 8);
});

test('a plate is tinted only where no logo shows', () => {
  const colors = { surface: 'lit', surfaceVariant: 'plain', artPlate: 'plain', emblemTints: deepTints() };
  expect([plateTint('a', true, true, colors), plateTint('a', true, false, colors)]).toEqual(['lit', 'plain']);
  expect(plateTint('a', true, true, { ...colors, artPlate: 'dark' })).toBe('dark');
  expect(plateTint('a', false, true, colors)).toBe(colors.emblemTints[2]);
  expect(plateTint('a', false, false, { ...colors, emblemTints: [] })).toBe('plain');
});

test.each([
  ['  anna', 'A'],
  ['-7', '7'],
  ['!?', '!'],
  ['ßa', 'SS'],
  ['   ', '?'],
  [undefined, '?'],
])('the initial of %j is %s', (name, initial) => {
  expect(emblemInitial(name)).toBe(initial);
});

import { expect, test } from 'vitest';
import { loadedLogo, logoAspect } from '@/kit/photos/logo-shape';
import { emblemPickerFit } from './emblem-picker-fit';
import { gridTileWidth } from './grid-tile-width';
import { mastheadLogoSize } from './masthead-logo';
import { prefLineShape } from './pref-line-shape';
import { stepEnds, stepTo } from './row-steps';
import { centeredScrollY } from './selected-scroll';

test('a grid has whole columns, and never a negative tile', () => {
  expect([3, 2.7, 0, -1].map((columns) => gridTileWidth(360, 12, 4, columns))).toEqual([109, 166, 336, 336]);
  expect(gridTileWidth(20, 12, 4)).toBe(0);
});

test('emblems keep four cells to a row on a narrow window, and gain cells on a wide one', () => {
  expect(emblemPickerFit(360, 20, 12)).toEqual({ perRow: 4, box: 71, tile: 63 });
  expect(emblemPickerFit(768, 20, 12)).toEqual({ perRow: 8, box: 80, tile: 72 });
});

test('a logo is as wide as its shape allows, which it never takes from another one', () => {
  const size = (aspect: number | null, inset = 0) => mastheadLogoSize(32, aspect, 120, inset);
  expect([size(3), size(10), size(10, 4), size(null)]).toEqual([
    { width: 96, height: 32 },
    { width: 120, height: 32 },
    { width: 112, height: 24 },
    { width: 32, height: 32 },
  ]);
  const loaded = loadedLogo('a.png', { width: 300, height: 100 });
  expect(logoAspect({ uri: 'a.png' }, loaded)).toBe(3);
  expect(logoAspect({ uri: 'b.png' }, loaded)).toBeNull();
  expect(loadedLogo('a.png', { width: 300, height: 0 })).toBeNull();
});

test('a stepper stays within its steps, wherever it stands', () => {
  const ends = (at: number, count: number, off?: boolean) => Object.values(stepEnds(at, count, off));
  expect([ends(0, 3), ends(1, 3), ends(2, 3), ends(0, 1), ends(1, 3, true), ends(-1, 3)]).toEqual([
    [true, false],
    [false, false],
    [false, true],
    [true, true],
    [true, true],
    [true, false],
  ]);
  expect([stepTo(-1, 1, 3), stepTo(7, -1, 3), stepTo(0, -1, 3)]).toEqual([0, 2, 0]);
});

test('a line ends in its own control first, and is pressed as a whole only without a switch', () => {
  const plain = { tap: true, flips: false, end: false, endBelow: false };
  expect(prefLineShape(plain)).toEqual({ tail: 'value', tappable: true, arrow: true });
  expect(prefLineShape({ ...plain, arrow: false }).arrow).toBe(false);
  expect(prefLineShape({ ...plain, flips: true })).toEqual({ tail: 'switch', tappable: false, arrow: false });
  expect(prefLineShape({ ...plain, flips: true, end: true })).toMatchObject({ tail: 'end', tappable: false });
  expect(prefLineShape({ ...plain, end: true, endBelow: true })).toMatchObject({ tail: 'below', tappable: true });
});

test('a row is centred once both it and its list are measured', () => {
  expect([centeredScrollY(null, 300), centeredScrollY(500, 0), centeredScrollY(500, 300)]).toEqual([null, null, 350]);
});

import { expect, test } from 'vitest';
import { type Direction, nearest } from './geometry';

type Place = [left: number, top: number, width?: number, height?: number];

const box = ([left, top, width = 100, height = 100]: Place) => ({
  left,
  top,
  right: left + width,
  bottom: top + height,
});

const SOURCE: Place = [500, 500];

test.each<[string, Direction, Place[], number]>([
  ['what encloses the source is no candidate', 'right', [[0, 0, 1920, 1080]], -1],
  ['what overlaps it is one when both edges lie further', 'right', [[550, 500]], 0],
  ['sideways, far in line beats near out of line', 'right', [[620, 390], [1500, 590]], 1],
  ['down, far in line loses to what ends before it begins', 'down', [[590, 1400], [700, 650]], 1],
  ['down, in line wins over what reaches beside it', 'down', [[590, 700], [610, 650]], 0],
  ['a step along the way weighs more than one across it', 'down', [[420, 700], [500, 760]], 0],
  ['of two equally far the left one wins', 'up', [[560, 300], [440, 300]], 1],
  ['edges that only touch are not in line', 'left', [[380, 600], [100, 450]], 1],
])('%s', (_rule, direction, others, winner) => {
  expect(nearest(box(SOURCE), others.map(box), direction)).toBe(winner);
});

import { expect, test } from 'vitest';
import { touchBoxes } from './touch-boxes';

test('a finger beside a short recording takes it, and never one that lies nearer to another', () => {
  const boxes = [
    { left: 0, width: 6 },
    { left: 6, width: 6 },
    { left: 30, width: 3 },
    { left: 97, width: 3 },
  ];
  expect(touchBoxes(boxes, 100, 12)).toEqual([
    { left: 0, width: 6 },
    { left: 6, width: 15 },
    { left: 21, width: 24 },
    { left: 85, width: 15 },
  ]);
});

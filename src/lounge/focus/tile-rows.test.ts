import { expect, test } from 'vitest';
import { chunkRows } from '@/kit/cards/chunk-rows';
import { entryScrollY, loungeTilesPerRow, ringRoom } from './tile-rows';

test('tiles fill rows, and rings have their room', () => {
  expect(chunkRows([1, 2, 3, 4, 5], 2)).toEqual([[1, 2], [3, 4], [5]]);
  expect(chunkRows([1, 2], 0.5)).toEqual([[1], [2]]);
  expect([loungeTilesPerRow(1000, 20, 5, 100), loungeTilesPerRow(50, 20, 5, 100)]).toEqual([8, 1]);
  expect(ringRoom({ width: 2.5, offset: 1 })).toBe(4);
  expect([entryScrollY(100, 6), entryScrollY(2, 6)]).toEqual([94, 0]);
});

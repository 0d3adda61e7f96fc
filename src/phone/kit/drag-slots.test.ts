import { expect, test } from 'vitest';
import { nearestSlot, placeTab, slotCentres, startsDrag, tabLeft } from './drag-slots';

const ORDER = ['a', 'b', 'c'];
const WIDTHS = { a: 60, b: 80, c: 70 };

test('a drag is a move that goes clearly sideways', () => {
  expect([10, 11, -11].map((dx) => startsDrag(dx, 0))).toEqual([false, true, true]);
  expect([7, 8].map((dy) => startsDrag(11, dy))).toEqual([true, false]);
});

test('each slot has the place that the tab would take among tabs of other widths', () => {
  expect(slotCentres(ORDER, 'a', WIDTHS, 24)).toEqual([30, 134, 228]);
  expect(nearestSlot([30, 134, 228], 120)).toBe(1);
  expect(nearestSlot([30, 134], 82)).toBe(0);
  expect(placeTab(ORDER, 'a', 1)).toEqual(['b', 'a', 'c']);
  expect(placeTab(ORDER, 'a', 9)).toEqual(['b', 'c', 'a']);
  expect(tabLeft(['b', 'a', 'c'], 'a', WIDTHS, 24)).toBe(104);
  // Not laid out yet.
  expect(tabLeft(ORDER, 'c', { a: 60 }, 24)).toBe(108);
});

import { expect, test } from 'vitest';
import { aReelCard } from '@/features/reels/titles.rig';
import type { PinShelfPage } from './requests';
import { nextPinShelfOffset, pinLoungeShelves, pinPageFace, pinShelfRows, withoutShelfRow } from './shelves';

const page = (ids: string[], sent = 30): PinShelfPage => ({ items: ids.map((id) => aReelCard(id)), sent });

test('after an unpin the next page begins one row earlier, and no row is skipped', () => {
  const shelf = { pages: [page(['a', 'b']), page(['c', 'b'])] };
  const last = page(['c']);
  expect(nextPinShelfOffset(last, shelf.pages)).toBe(60);
  const left = withoutShelfRow(shelf, 'b');
  expect(left?.pages.map(({ items, unpinned = 0 }) => [items.map(({ id }) => id).join(), unpinned])).toEqual([
    ['a', 1],
    ['c', 0],
  ]);
  expect(nextPinShelfOffset(last, left?.pages ?? [])).toBe(59);
  expect(withoutShelfRow(shelf, 'z')).toBe(shelf);
  expect(nextPinShelfOffset(page([], 29), shelf.pages)).toBeUndefined();
  expect(pinShelfRows(shelf.pages).map(({ id }) => id)).toEqual(['a', 'b', 'c']);
});

test('shelves with cards are shown, the chosen kind first', () => {
  const lists = { reel: ['a'], saga: [], station: ['b'], fixture: ['c'] };
  expect([pinLoungeShelves(lists), pinLoungeShelves(lists, 'station'), pinLoungeShelves(lists, 'saga')]).toEqual([
    ['reel', 'station', 'fixture'],
    ['station', 'reel', 'fixture'],
    ['reel', 'station', 'fixture'],
  ]);
});

const nothing = { loading: false, failed: false, unplugged: false, rowCount: 0, waitAll: true };
test.each([
  [{ loading: true, rowCount: 12 }, 'loading', false],
  [{ loading: true, rowCount: 12, waitAll: false }, 'shelves', false],
  [{ failed: true, rowCount: 12 }, 'shelves', true],
  [{ failed: true, unplugged: true }, 'unplugged', false],
  [{ failed: true }, 'error', false],
  [{}, 'empty', false],
] as const)('a list in the state %j shows its %s', (facts, face, partial) => {
  expect(pinPageFace({ ...nothing, ...facts })).toEqual({ face, partial });
});

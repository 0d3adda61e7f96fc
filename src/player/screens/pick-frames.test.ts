import { expect, test } from 'vitest';
import type { PickRow } from '../engine/tracks/picks.types';
import { pickLanding, pickScrollTarget } from './pick-frames';

/** "x" is selected, "-" disabled, "X" both. */
const rows = (marks: string): PickRow[] =>
  [...marks].map((mark, place) => ({
    key: String(place),
    label: mark,
    selected: /x/i.test(mark),
    disabled: /[-X]/.test(mark),
  }));

test.each([
  ['..x.', 2, 2, 2],
  ['....', 0, 0, 0],
  ['-.X.', 1, 1, 2],
  ['--X-', -1, -1, 2],
  ['---', -1, -1, -1],
  ['', -1, -1, -1],
])('"%s" opens on row %d and shows row %d on a television, %d on a phone', (marks, focus, tv, phone) => {
  expect(pickLanding(rows(marks), true)).toEqual({ focus, scroll: tv });
  expect(pickLanding(rows(marks), false)).toEqual({ focus, scroll: phone });
});

test('scrolls only as far as the row needs', () => {
  const at = (rowTop: number, headerHeight = 0) => ({ headerHeight, rowTop, rowHeight: 60, viewport: 400 });
  expect([at(340), at(380), at(280, 100)].map((place) => pickScrollTarget(true, place))).toEqual([0, 40, 40]);
  expect([at(30), at(200, 100)].map((place) => pickScrollTarget(false, place))).toEqual([0, 252]);
});

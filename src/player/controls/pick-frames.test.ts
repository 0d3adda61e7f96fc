import { expect, test } from 'vitest';
import type { PickRow } from '../engine/tracks/picks.types';
import { mediaPickFrame, pickDialogFrame, pickLanding, pickScrollTarget } from './pick-frames';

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

test.each([
  ['a television', 1920, 1080, true, true, [620, 820, false]],
  ['a narrow television', 1440, 1080, true, false, [576, 820, false]],
  ['a phone held upright', 400, 805, false, true, [300, 724, false]],
  ['a narrow phone', 320, 600, false, true, [288, 540, false]],
  ['a phone on its side', 700, 400, false, false, [406, 360, false]],
  ['a phone on its side, with a footer', 800, 400, false, true, [720, 360, true]],
  ['a short phone on its side, with a footer', 640, 360, false, true, [608, 324, true]],
])('the plain panel on %s', (_device, width, height, tv, footer, [panelWidth, maxHeight, sideFooter]) => {
  expect(pickDialogFrame(width, height, tv, footer, 16)).toEqual({ width: panelWidth, maxHeight, sideFooter });
});

test('over the picture a panel is lower, and its footer never stands beside the rows', () => {
  expect(mediaPickFrame(1920, 1080, true, 21)).toEqual({ width: 620, maxHeight: 669, sideFooter: false });
  expect(mediaPickFrame(900, 400, false, 16)).toEqual({ width: 480, maxHeight: 360, sideFooter: false });
});

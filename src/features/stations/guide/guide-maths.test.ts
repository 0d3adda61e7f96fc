import { expect, test } from 'vitest';
import type { Airing } from '../records.types';
import { guideCells } from './cells';
import { guideRange, guideRowParts, WHOLE_GUIDE } from './drawn-parts';
import { guideRevealOffset, guideWantsMore } from './scroll';
import { guideSlots, guideWindow, msToPx, nowLineX } from './window';

const MINUTE = 60_000;
const HALF_HOUR = 30 * MINUTE;
const WINDOW = guideWindow(1_709_317_800_000 + 7 * MINUTE);
const LENGTH = 36 * 60;

/** Times in minutes from the window's start. */
const airing = (title: string, from: number | null, to: number | null): Airing => ({
  title,
  about: null,
  still: null,
  startsAt: from === null ? null : WINDOW.start + from * MINUTE,
  endsAt: to === null ? null : WINDOW.start + to * MINUTE,
  rerunId: null,
});
const minutes = (time: number) => (time - WINDOW.start) / MINUTE;
/** "a 0-30 . 30-45": a dot is a gap. The gap that closes each row is left out. */
const drawn = (...airings: Airing[]) => {
  const cells = guideCells(airings, WINDOW);
  const texts = cells.map(
    ({ start, end, airing: shown }) => `${shown?.title ?? '.'} ${minutes(start)}-${minutes(end)}`,
  );
  expect([cells.at(-1)?.airing, cells.at(-1)?.end]).toEqual([null, WINDOW.end]);
  return texts.slice(0, -1).join(' ');
};

test('the window begins with the last half hour', () => {
  expect([minutes(1_709_317_800_000), guideWindow(WINDOW.start).start === WINDOW.start]).toEqual([0, true]);
  expect([guideSlots(WINDOW).length, guideSlots(WINDOW)[1]]).toEqual([72, WINDOW.start + HALF_HOUR]);
  const line = (now: number) => nowLineX(now, WINDOW, 6);
  expect([line(WINDOW.start - 1), line(WINDOW.start + HALF_HOUR), line(WINDOW.end), line(WINDOW.end + 1)]).toEqual([
    null,
    180,
    12_960,
    null,
  ]);
});

test.each([
  ['nothing near', [airing('a', -90, -30), airing('b', LENGTH, LENGTH + 60)], ''],
  ['a hole of 15 minutes', [airing('a', 0, 30), airing('b', 45, 60)], 'a 0-30 . 30-45 b 45-60'],
  ['a shorter hole', [airing('a', 0, 30), airing('b', 44, 60)], 'a 0-44 b 44-60'],
  ['an overlap', [airing('a', 0, 40), airing('b', 30, 60)], 'a 0-30 b 30-60'],
  [
    'one inside another',
    [airing('a', 0, 120), airing('b', 30, 40), airing('c', 120, 150)],
    'a 0-30 b 30-40 . 40-120 c 120-150',
  ],
  [
    'minutes',
    [airing('a', 0, 30), airing('b', 30, 31), airing('c', 31, 32), airing('d', 32, 60)],
    'a 0-30 c 30-32 d 32-60',
  ],
  ['a minute before a hole', [airing('a', 0, 30), airing('b', 30, 31)], 'a 0-30'],
  [
    'an end before its start',
    [airing('a', 0, 60), airing('b', 60, 20), airing('c', 90, 120)],
    'a 0-60 . 60-90 c 90-120',
  ],
  ['beyond both ends', [airing('a', -30, 60), airing('b', 60, LENGTH + 60)], `a 0-60 b 60-${LENGTH - 17}`],
  ['no times', [airing('a', null, null)], `a 0-${LENGTH - 17}`],
  ['a late first one', [airing('a', 20, 60)], '. 0-20 a 20-60'],
])('a row with %s', (_, airings, row) => {
  expect(drawn(...airings)).toBe(row);
});

test('cells follow each other without a break, whatever is listed', () => {
  let seed = 7;
  const random = (to: number) => {
    seed = (seed * 48_271) % 2_147_483_647;
    return seed % to;
  };
  for (let round = 0; round < 200; round++) {
    const airings = Array.from({ length: random(60) }, () => {
      const from = random(LENGTH + 240) - 120;
      return airing('a', random(9) ? from : null, random(9) ? from + random(200) - 20 : null);
    });
    airings.sort((one, other) => (one.startsAt ?? 0) - (other.startsAt ?? 0));
    const cells = guideCells(airings, WINDOW);
    expect(cells.map(({ start }) => start)).toEqual([WINDOW.start, ...cells.slice(0, -1).map(({ end }) => end)]);
    expect(cells.at(-1)?.end).toBe(WINDOW.end);
    expect(Math.min(...cells.map(({ start, end }) => end - start))).toBeGreaterThanOrEqual(2 * MINUTE);
  }
});

test('cells near the view are drawn, the others leave their room', () => {
  const airings = Array.from({ length: 70 }, (_, place) => airing(`${place}`, place * 30, place * 30 + 30));
  const cells = guideCells(airings, WINDOW);
  const view = { pxPerMinute: 6, viewportWidth: 1700, scrollX: 3600, windowStart: WINDOW.start };
  const range = guideRange(view);
  expect([minutes(range.from), minutes(range.to)]).toEqual([300, 1230]);
  const parts = guideRowParts(cells, { minCellWidth: 2, pxPerMinute: 6, range });
  expect(parts.map(({ kind, index }) => (kind === 'cell' ? index : `room ${index}`))).toEqual([
    'room 0',
    ...Array.from({ length: 31 }, (_, place) => 10 + place),
    'room 41',
  ]);
  const sum = parts.reduce((width, part) => width + part.width, 0);
  expect(sum).toBe(msToPx(WINDOW.end - WINDOW.start, 6));
  expect(guideRange({ ...view, pxPerMinute: 0 })).toBe(WHOLE_GUIDE);
});

test('a row scrolls into view by the shortest way, and the last rows ask for more', () => {
  const reveal = (rowIndex: number, scrollY = 840) =>
    guideRevealOffset({ rowIndex, rowHeight: 84, scrollY, viewportHeight: 800, contentHeight: 30 * 84 });
  expect([reveal(10), reveal(18), reveal(19), reveal(9), reveal(0), reveal(29)]).toEqual([
    null,
    null,
    880,
    756,
    0,
    1720,
  ]);
  const wants = (row: number, isFetchingNextPage = false) =>
    guideWantsMore(row, { hasNextPage: true, isFetchingNextPage, rowCount: 30 });
  expect([wants(25), wants(26), wants(26, true)]).toEqual([false, true, false]);
});

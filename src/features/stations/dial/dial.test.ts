import { expect, test } from 'vitest';
import type { StationShowing } from '@/player/engine/showing.types';
import type { Airing } from '../records.types';
import { dialChoice, replayTag } from './choice';
import { dialIds } from './dial-rows';
import { airingPhase, cellIndex, dialSlots, dialStrip, minutesLeft, moveCursor } from './strip';

const HOUR = 3600_000;
const NOW = 100 * HOUR;

/** A programme of an hour; it can be replayed under its place. */
const airing = (place: number, facts: Partial<Airing> = {}): Airing => ({
  title: `P${place}`,
  about: null,
  still: null,
  startsAt: NOW + place * HOUR,
  endsAt: NOW + (place + 1) * HOUR,
  rerunId: place,
  ...facts,
});
const row = (from: number, to: number) => Array.from({ length: to - from + 1 }, (_, index) => airing(from + index));
const titles = (cells: readonly { airing: Airing }[]) => cells.map((cell) => cell.airing.title).join(' ');

test('the stations around the playing one are listed, at most 120', () => {
  const ids = Array.from({ length: 200 }, (_, place) => `s${place}`);
  const ends = (current: string) => {
    const listed = dialIds(current, ids);
    return [listed.length, listed[0], listed.at(-1), listed.indexOf(current)];
  };
  expect(ends('s10')).toEqual([120, 's0', 's119', 10]);
  expect(ends('s100')).toEqual([120, 's40', 's159', 60]);
  expect(ends('s150')).toEqual([120, 's80', 's199', 70]);
  expect([dialIds('c', ['', 'a', 'a', 7]), dialIds('c', []), dialIds('c')]).toEqual([['c', 'a', '7'], [], []]);
});

test('a strip reaches a little back from the present, and is never empty while anything is known', () => {
  const strip = dialStrip(row(-5, 14), null, NOW);
  expect([titles(strip.cells), strip.anchorAt]).toEqual(['P-3 P-2 P-1 P0 P1 P2 P3 P4 P5 P6', 3]);
  const over = dialStrip(row(-9, -2), null, NOW);
  expect([titles(over.cells), over.anchorAt]).toEqual(['P-5 P-4 P-3 P-2', 3]);
  const single = dialStrip([airing(0, { endsAt: null })], null, NOW);
  expect([titles(single.cells), single.anchorAt]).toEqual(['P0', 0]);
  expect(dialStrip([], airing(0), NOW).cells).toHaveLength(1);
  expect(dialStrip([], null, NOW)).toEqual({ cells: [], anchorAt: -1 });
});

test('the cursor keeps its distance from the present, and stops at the ends', () => {
  const strip = dialStrip(row(-3, 6), null, NOW);
  const start = { row: 0, offset: 0 };
  expect(moveCursor(start, 'up', 5, strip)).toBe(start);
  expect(moveCursor({ row: 2, offset: -2 }, 'down', 5, strip)).toEqual({ row: 3, offset: 0 });
  expect(moveCursor({ row: 0, offset: 6 }, 'right', 5, strip).offset).toBe(6);
  expect(moveCursor({ row: 0, offset: -9 }, 'right', 5, strip).offset).toBe(-2);
  const later = dialStrip(row(-3, 6), null, NOW + HOUR);
  expect(later.cells[cellIndex(later, -1)]?.airing.title).toBe('P0');
  expect([dialSlots(0, 2, 5), dialSlots(4, 9, 5)]).toEqual([
    [null, null, 0, 1, null],
    [2, 3, 4, 5, 6],
  ]);
});

test('a programme is over at its very end, and has a minute left until then', () => {
  const on = airing(-1);
  expect([airingPhase(on, NOW - 1), minutesLeft(on, NOW - 30_000), minutesLeft(on, NOW - HOUR)]).toEqual([
    'now',
    1,
    60,
  ]);
  expect([airingPhase(on, NOW), minutesLeft(on, NOW)]).toEqual(['past', null]);
  expect(airingPhase(airing(0, { startsAt: null, endsAt: null }), NOW)).toBe('now');
});

const station = (stationId: string): StationShowing => ({ kind: 'station', stationId, title: stationId });

test.each([
  // What is known, the cursor's distance from the anchor, then what a press does on the playing and on another station.
  ['on now', row(-3, 6), 0, 'rerun fromTop', 'switch'],
  ['past', row(-3, 6), -1, 'rerun rerun', 'rerun rerun'],
  ['next', row(-3, 6), 1, 'stay', 'switch'],
  ['past, but not kept', [airing(-1, { rerunId: null }), airing(0)], -1, 'stay', 'switch'],
  ['on now, but not kept', [airing(0, { rerunId: null })], 0, 'stay', 'switch'],
  ['nothing', [], 0, 'stay', 'switch'],
  ['the last of what is known, which is over', row(-9, -2), 0, 'rerun rerun', 'switch'],
  ['earlier than that', row(-9, -2), -1, 'rerun rerun', 'rerun rerun'],
])('a press on %s', (_, airings, offset, own, other) => {
  const strip = dialStrip(airings, null, NOW);
  const at = cellIndex(strip, offset);
  const cell = strip.cells[at] ?? null;
  const press = (current: boolean) => {
    const place = { current, anchor: at === strip.anchorAt };
    const choice = dialChoice(cell, station('playing'), station('other'), place);
    if (choice.step === 'rerun') {
      expect([choice.backTo.stationId, choice.of.stationId]).toEqual(['playing', current ? 'playing' : 'other']);
    }
    return [choice.step, replayTag(cell, place)].filter(Boolean).join(' ');
  };
  expect([press(true), press(false)]).toEqual([own, other]);
});

import { expect, test, vi } from 'vitest';
import { fakeStore } from '@/device/fake-device';
import { LocalPrefsStore } from '@/state';
import { type AudioFocus, afterRemove, focusTile, reconcile, startAudio, tapTile } from './audio-focus';
import { tileCapBps, tileStartBps } from './caps';
import { stationDoor } from './door';
import type { MultiviewEntry } from './entry.types';
import { neighbour, type TileFrame, tileFrames } from './layout';
import { pickerAction, pickerRows } from './picker-rows';
import { readSlot, slotActions, slotKeyFor } from './saved-set';
import { cancelMove, dropIndex, dropMove, moveStep, startMove } from './tile-moves';
import { addTile, orderTiles, removeTile, replaceTile, setTrimmed, tileIds } from './tile-set';

const round = (value: number) => Math.round(value * 100) / 100 + 0;
const plain = (frames: readonly TileFrame[]) => frames.map(({ x, y, w, h }) => [x, y, w, h].map(round));
const BOX = { w: 960, h: 540 };
const lounge = { mode: 'grid', box: BOX, form: 'lounge', gap: 16 } as const;

test.each([
  ['one', { count: 1 }, [[0, 0, 960, 540]]],
  [
    'two',
    { count: 2.7 },
    [
      [0, 137.25, 472, 265.5],
      [488, 137.25, 472, 265.5],
    ],
  ],
  [
    'three',
    { count: 3 },
    [
      [0, 88, 634.67, 364],
      [650.67, 88, 309.33, 174],
      [650.67, 278, 309.33, 174],
    ],
  ],
  [
    'four',
    { count: 4 },
    [
      [6.22, 0, 465.78, 262],
      [488, 0, 465.78, 262],
      [6.22, 278, 465.78, 262],
      [488, 278, 465.78, 262],
    ],
  ],
  [
    'a spotlight of two',
    { count: 2, mode: 'spotlight' },
    [
      [0, 84.15, 660.8, 371.7],
      [676.8, 190.35, 283.2, 159.3],
    ],
  ],
  [
    'a spotlight of five',
    { count: 5, mode: 'spotlight' },
    [[107.56, 126.5, 510.22, 287], ...[0, 139, 278, 417].map((y) => [633.78, y, 218.67, 123])],
  ],
  [
    'one of two on the whole screen',
    { count: 2, full: 1 },
    [
      [-1920, 137.25, 472, 265.5],
      [0, 0, 960, 540],
    ],
  ],
  ['no such number', { count: Number.NaN }, []],
] as const)('%s', (_, input, frames) => {
  expect(plain(tileFrames({ ...lounge, ...input }).frames)).toEqual(frames);
});

test('a tall screen stacks its tiles and scrolls', () => {
  const phone = { ...lounge, box: { w: 360, h: 640 }, form: 'portrait', gap: 8 } as const;
  const height = (count: number, mode: 'grid' | 'spotlight' = 'grid') =>
    tileFrames({ ...phone, count, mode }).contentHeight;
  expect([height(2), height(3), height(4), height(4, 'spotlight')]).toEqual([413, 309.5, 206, 416.5]);
  expect(tileFrames({ ...phone, box: { w: 360, h: 600 }, count: 9, mode: 'spotlight' }).scrolls).toBe(true);
  expect(tileFrames({ ...lounge, count: 12 }).frames).toHaveLength(9);
});

test('arrows lead to the nearest tile that way', () => {
  const { frames } = tileFrames({ ...lounge, count: 3 });
  const from = (index: number) =>
    (['up', 'right', 'down', 'left'] as const).map((way) => neighbour(frames, index, way));
  expect(from(0)).toEqual([1, 1, 2, null]);
  expect([from(2)[0], from(2)[3]]).toEqual([1, 0]);
  expect([0, 360, 361, 720, 721].map(tileCapBps)).toEqual([1_500_000, 1_500_000, 3_000_000, 5_000_000, null]);
  expect([tileStartBps(null, 8), tileStartBps(5, 8)]).toEqual([8, 5]);
});

test('a set keeps within what the device shows, and the first change drops what is hidden', () => {
  expect(tileIds([3, '3', '', null, '7', 3.5])).toEqual(['3', '7', '3.5']);
  const five = ['1', '2', '3', '4', '5'];
  expect(addTile(five, '5', 4)).toMatchObject({ result: 'full', changed: false });
  expect(addTile(five, '2', 2)).toMatchObject({ result: 'present' });
  expect(removeTile(five, '2', 4)).toEqual({ ids: ['1', '3', '4'], changed: true });
  expect(setTrimmed(five, 4)).toBe(true);
  const three = ['1', '2', '3'];
  expect(replaceTile(three, 1, '3', 4).ids).toEqual(['1', '3', '2']);
  expect(replaceTile(three, 1, '9', 4).ids).toEqual(['1', '9', '3']);
  for (const index of [3, 1.5, -1]) expect(replaceTile(three, index, '9', 4).changed).toBe(false);
  expect(orderTiles(three, ['3', '1', '2'], 4).changed).toBe(true);
  for (const order of [['3', '1'], ['3', '1', '9'], three]) expect(orderTiles(three, order, 4).changed).toBe(false);
});

test('one tile is heard at most, and the sound never stays on one that has gone', () => {
  const shown = ['1', '2', '3'];
  const on = (owner: string | null, muted = false): AudioFocus => ({ owner, muted });
  expect([startAudio(shown, '2'), startAudio(shown, '9'), startAudio([], '1')]).toEqual([on('2'), on('1'), on(null)]);
  expect(afterRemove(on('2', true), shown, '2')).toEqual(on('3', true));
  expect(afterRemove(on('3'), shown, '3')).toEqual(on('2'));
  expect(afterRemove(on('3'), ['3'], '3')).toEqual(on(null));
  expect(tapTile(on('1', true), shown, '1')).toEqual(on('1'));
  const same = on('1');
  expect([
    focusTile(same, shown, '9'),
    focusTile(same, shown, '1'),
    tapTile(same, shown, '1'),
    reconcile(same, shown),
  ]).toEqual([same, same, same, same]);
  expect(focusTile(same, shown, '9')).toBe(same);
  expect(reconcile(on('9'), shown)).toEqual(on('1'));
});

test('a tile can be moved through the layout, and cancelling puts it back', () => {
  const { frames } = tileFrames({ ...lounge, count: 4 });
  let move = startMove(['a', 'b', 'c', 'd'], 'a');
  for (const way of ['right', 'right', 'down'] as const) move = move && moveStep(move, frames, way);
  expect(move && dropMove(move)).toEqual(['b', 'd', 'c', 'a']);
  expect(move && cancelMove(move)).toEqual(['a', 'b', 'c', 'd']);
  expect(startMove(['a'], 'x')).toBeNull();
  expect([
    dropIndex(frames, { x: 500, y: 10 }, 0),
    dropIndex(frames, { x: 500, y: 10 }, 1),
    dropIndex(frames, { x: 480, y: 10 }, 0),
  ]).toEqual([1, null, null]);
});

test('the picker adds, removes or replaces', () => {
  const stations = [1, '2', 2, ''].map((id) => ({ id }));
  const actions = (replacing: boolean) =>
    pickerRows(stations, ['1'], 1, replacing).map((row) => pickerAction(row, replacing));
  expect(actions(false)).toEqual(['remove', 'none']);
  expect(actions(true)).toEqual(['replace', 'replace']);
});

test('each viewer of an account has a set of tiles, to which other pages can add a station', async () => {
  const store = new LocalPrefsStore(() => fakeStore());
  const pass = (username: string, mainApi = 'api.test') => ({ hosts: { mainApi }, username, sealKey: null });
  const key = slotKeyFor(pass(' Ann '), 1);
  expect(slotKeyFor(pass('ann'), 1)).toBe(key);
  expect(new Set([key, slotKeyFor(pass('ann'), 2), slotKeyFor(pass('ann', 'other.test'), 1)]).size).toBe(3);
  expect(slotKeyFor(null, 1)).toBeNull();

  const set = slotActions(
    store,
    () => key,
    () => 2,
    () => 7,
  );
  expect(set.add('1')).toBeNull();
  const opened: MultiviewEntry[] = [];
  const door = () =>
    stationDoor(readSlot(store, key).ids, 2, {
      ready: () => store.recall(),
      add: set.add,
      open: (entry) => opened.push(entry),
    });
  door().add({ id: '1', name: 'One' });
  door().add({ id: '2', name: 'Two' });
  await vi.waitFor(() => expect(opened).toEqual([{ owner: '1' }, { owner: '2' }]));
  expect(readSlot(store, key)).toEqual({ ids: ['1', '2'], mode: 'grid', at: 7 });
  expect([door().state('1'), door().state('3')]).toEqual(['open', 'full']);
  door().add({ id: '3', name: 'Three' });
  await vi.waitFor(() => expect(opened[2]).toEqual({ full: 'Three' }));
  expect([set.setMode('grid'), set.setMode('spotlight'), set.swap('1', '2')]).toEqual([false, true, true]);
  expect(readSlot(store, key)).toMatchObject({ ids: ['2', '1'], mode: 'spotlight' });
});

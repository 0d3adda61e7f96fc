import { expect, test } from 'vitest';
import {
  backStep,
  dropFromView,
  type LayerView,
  pickerTap,
  stepBack,
  TAP_DESK_IDLE,
  tapTurn,
  viewAfterTap,
  viewOver,
} from './gestures';
import type { TapEvent } from './tile-taps';

const VIEW: LayerView = { audio: { owner: 'a', muted: false }, full: null, sheet: null, drag: null };
const IDS = ['a', 'b', 'c'];
const hearing = (owner: string): LayerView => ({ ...VIEW, audio: { owner, muted: false } });

/** Plays touches on a set and writes down what each one did. "b100-180" is a press on tile b; "!" holds it. */
function play(touches: string, { view = VIEW, mode = 'grid' }: { view?: LayerView; mode?: 'grid' | 'spotlight' } = {}) {
  let state = { desk: TAP_DESK_IDLE, view, ids: IDS };
  const said: string[] = [];
  const feed = (event: TapEvent) => {
    const { desk, result } = tapTurn(state.desk, event, state.view, state.ids, mode);
    const { audio, full, drag } = result?.view ?? state.view;
    if (audio !== state.view.audio) said.push(`hear ${audio.owner}`);
    if (full !== state.view.full) said.push(`full ${full}`);
    if (drag !== state.view.drag) said.push(`lift ${drag}`);
    let { ids } = state;
    if (result?.swap) {
      const [one, other] = result.swap;
      said.push(`swap ${one} ${other}`);
      ids = ids.map((id) => (id === one ? other : id === other ? one : id));
    }
    state = { desk, view: result?.view ?? state.view, ids };
  };
  for (const [, id = '', down, up, held] of touches.matchAll(/([a-c])(\d+)-(\d+)(!?)/g)) {
    feed({ type: 'down', id, at: Number(down) });
    if (held) feed({ type: 'hold', at: Number(down) + 350 });
    feed({ type: 'up', at: Number(up) });
  }
  return said.join(', ');
}

const full: LayerView = { ...VIEW, full: 'b' };
test.each([
  ['a tap is heard at once', 'b100-180', {}, 'hear b'],
  ['the heard tile has nothing to do', 'a100-180', {}, ''],
  ['the second tap comes in time', 'b100-200 b500-580', {}, 'hear b, full b'],
  ['the second tap comes too late', 'b100-200 b501-580', {}, 'hear b'],
  ['quick taps on two tiles', 'b100-200 c250-300', {}, 'hear b, hear c'],
  ['the third tap begins anew', 'b100-200 b300-350 b400-450', {}, 'hear b, full b'],
  ['a press just short of a hold', 'b100-449', {}, 'hear b'],
  ['a press as long as a hold', 'b100-450', {}, ''],
  ['a hold lifts the tile', 'b100-900!', {}, 'lift b'],
  ['nothing is lifted beside a large tile', 'a100-900!', { view: full }, ''],
  ['nothing is lifted under a sheet', 'a100-900!', { view: { ...VIEW, sheet: { kind: 'tile', id: 'a' } } }, ''],
  ['two taps on the large tile', 'b100-200 b300-350', { view: full }, 'hear b, full null'],
  ['a muted tile is heard again', 'a1-9', { view: { ...VIEW, audio: { owner: 'a', muted: true } } }, 'hear a'],
  ['a small tile takes the lead', 'b100-200', { mode: 'spotlight' }, 'hear b, swap a b'],
  // The first tap put tile a under the finger: that is what the second one presses.
  ['two taps on a small tile', 'b100-200 a300-350', { mode: 'spotlight' }, 'hear b, swap a b, full b'],
  ['the lead stays where it is', 'a100-200 a300-350', { mode: 'spotlight' }, 'full a'],
] as const)('%s', (_, touches, start, said) => {
  expect(play(touches, start)).toBe(said);
});

test('back undoes one thing at a time', () => {
  let view: LayerView = { ...VIEW, full: 'b', sheet: { kind: 'tile', id: 'b' }, drag: 'b' };
  const steps = [];
  for (let press = 0; press < 4; press++) {
    steps.push(backStep(view));
    view = stepBack(view, backStep(view));
  }
  expect(steps).toEqual(['drag', 'sheet', 'full', 'close']);
  expect(stepBack(view, 'close')).toBe(view);
});

test('nothing that belongs to a removed tile stays, and the sound goes on', () => {
  const view: LayerView = {
    audio: { owner: 'c', muted: false },
    full: 'c',
    sheet: { kind: 'tile', id: 'c' },
    drag: null,
  };
  expect(dropFromView(view, IDS, 'c')).toEqual(hearing('b'));
  expect(dropFromView(view, IDS, 'a')).toBe(view);
  expect(dropFromView(VIEW, ['a'], 'a').audio.owner).toBeNull();
  const picker = { ...view, sheet: { kind: 'picker', change: null } } as const;
  expect(dropFromView(picker, IDS, 'c').sheet).toBe(picker.sheet);
});

test('a changed tile hands on its sound and its size; a full set takes only what is in it', () => {
  const view = { ...VIEW, full: 'a' };
  const row = (id: string, added: boolean, disabled: boolean) => ({ station: { id }, added, disabled });
  const change = pickerTap(row('x', false, false), 0);
  expect(change).toEqual({ kind: 'replace', at: 0, id: 'x' });
  expect(viewAfterTap(view, change, IDS)).toEqual({ ...hearing('x'), full: 'x' });
  expect(viewAfterTap(view, { kind: 'replace', at: 0, id: 'a' }, IDS)).toBe(view);
  expect(pickerTap(row('a', true, false), null)).toEqual({ kind: 'remove', id: 'a' });
  expect(pickerTap(row('x', false, true), null)).toEqual({ kind: 'none' });
  expect(pickerTap(row('x', false, false), null)).toEqual({ kind: 'add', id: 'x' });
});

test('until the set is loaded the view keeps the tile that the viewer came for', () => {
  const view = { ...hearing('z'), full: 'z' };
  expect(viewOver(view, [])).toBe(view);
  expect(viewOver(view, IDS)).toEqual(VIEW);
  expect(viewOver(VIEW, IDS)).toBe(VIEW);
});

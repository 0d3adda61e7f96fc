import { expect, test, vi } from 'vitest';
import type { PrefControl, PrefEntry } from '@/features/account/settings/sheet';
import { pickAt, prefBlocks, prefLineWords, stepSpot } from './hub-rules';

const panel: PrefControl = { kind: 'panel' };
const row = (label: string, facts: Partial<PrefEntry> = {}): PrefEntry => ({
  id: 'seekStep',
  label,
  value: null,
  hint: null,
  note: 'what it is for',
  icon: null,
  head: null,
  disabled: false,
  control: { kind: 'toggle', on: true, set: () => {} },
  ...facts,
});

test('a heading begins a card, and rows before the first one have a card of their own', () => {
  const blocks = (...heads: (string | null)[]) =>
    prefBlocks(heads.map((head, place) => row(`${place}`, { head }))).map(({ head, rows }) => [head, rows.length]);
  expect(blocks('X', null, 'Y')).toEqual([
    ['X', 2],
    ['Y', 1],
  ]);
  expect(blocks(null, 'X')).toEqual([
    [null, 1],
    ['X', 1],
  ]);
});

test('an action with a button of its own tells its value, or else its hint, beneath its name', () => {
  const clear: PrefControl = { kind: 'action', destructive: false, run: () => {}, button: 'Clear' };
  const hint = 'plays at start';
  expect(prefLineWords(row('', { control: clear, value: 'One', hint }))).toEqual({ note: 'One', value: null });
  expect(prefLineWords(row('', { control: clear, hint }))).toEqual({ note: hint, value: null });
  expect(prefLineWords(row('', { value: 'On', hint }))).toEqual({ note: hint, value: 'On' });
  expect(prefLineWords(row('', { control: panel, value: 'On', hint }))).toEqual({ note: null, value: null });
});

test('a scale whose value isn’t on it goes on from its first step', () => {
  const set = vi.fn();
  const options = ['10', '20'].map((key) => ({ key, label: key }));
  const scale = { kind: 'pick', look: 'step', options, selected: '15', set } as const;
  expect(stepSpot(scale)).toEqual({ at: -1, count: 2 });
  for (const index of [0, 2, -1]) pickAt(scale, index);
  expect(set.mock.calls).toEqual([['10']]);
});

import { expect, test } from 'vitest';
import { mergeList } from './merge-list';

interface Door {
  id: string;
  name?: string;
  prefs?: Record<string, unknown>;
}

const porch: Door = { id: 'porch', name: 'Porch', prefs: { sound: true, zoom: 1 } };
const gate: Door = { id: 'gate', name: 'Gate' };
const shed: Door = { id: 'shed', name: 'Shed' };
const renamed = { ...porch, name: 'Front door' };
const quiet = { ...porch, prefs: { sound: false, zoom: 1 } };

test.each<[what: string, confirmed: Door[] | null, mine: Door[], theirs: Door[], merged: Door[]]>([
  ['nothing changed', [porch, gate], [porch, gate], [porch, gate], [porch, gate]],
  ['added here', [porch], [porch, shed], [porch], [porch, shed]],
  ['added there', [porch], [porch], [porch, shed], [porch, shed]],
  ['added on both sides', [porch], [porch, gate], [porch, shed], [porch, shed, gate]],
  ['removed here and renamed there', [porch, gate], [gate], [renamed, gate], [gate]],
  ['removed there and changed here', [porch, gate], [quiet, gate], [gate], [gate]],
  ['renamed there, another field changed here', [porch], [quiet], [renamed], [{ ...renamed, prefs: quiet.prefs }]],
  [
    'two members of one record',
    [porch],
    [quiet],
    [{ ...porch, prefs: { sound: true, zoom: 2 } }],
    [{ ...porch, prefs: { sound: false, zoom: 2 } }],
  ],
  ['both the same field', [porch], [{ ...porch, name: 'Here' }], [renamed], [{ ...porch, name: 'Here' }]],
  ['a field dropped here', [gate], [{ id: 'gate' }], [gate], [{ id: 'gate' }]],
  ['a copy of an earlier release', null, [quiet, gate], [porch, shed], [quiet, shed, gate]],
])('%s', (_what, confirmed, mine, theirs, merged) => {
  expect(mergeList(confirmed, mine, theirs)).toEqual(merged);
});

import { expect, test } from 'vitest';
import { type TrayGroup, trayRowOn, trayShowsReset } from './side-tray-rules';

const options = ['a', 'b'].map((key) => ({ key, label: key }));
const onResetAll = () => {};
const group = (own: Partial<TrayGroup>): TrayGroup => ({ id: 'g', title: '', options, onSelect: () => {}, ...own });

test.each<[string, Partial<TrayGroup>, boolean]>([
  ['something is off', { onResetAll, selectedKeys: ['a', 'gone'] }, true],
  ['everything is on', { onResetAll, selectedKeys: ['b', 'a'] }, false],
  ['one of them is chosen', { onResetAll, selectedKey: 'a' }, false],
  ['nobody would hear it', { selectedKeys: [] }, false],
])('whether all can be switched on when %s', (_, own, shown) => {
  expect(trayShowsReset(group(own))).toBe(shown);
});

test('an option is on by its group: the chosen one, or each by itself', () => {
  expect(trayRowOn(group({ selectedKey: 'a' }), 'a')).toBe(true);
  expect(trayRowOn(group({ selectedKey: 'a', selectedKeys: ['b'] }), 'a')).toBe(false);
});

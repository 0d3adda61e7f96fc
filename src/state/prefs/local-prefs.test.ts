import { expect, test, vi } from 'vitest';
import { fakeStore } from '@/device/fake-device';
import { cleanLocalPrefs, LOCAL_PREFS, LOCAL_PREFS_KEY, LocalPrefsStore, multiviewHolder } from './local-prefs';

const slotKey = (viewer: number) => `${multiviewHolder('api.test', ' Ann ')}#${viewer}`;

test('only sound values are taken, and the newest sets', () => {
  expect(cleanLocalPrefs({ listingsTextSize: '18', sagaPicks: [3, 'x'], multiview: [], other: 1 })).toEqual({});
  expect(cleanLocalPrefs({ listingsTextSize: 14, sagaPicks: [3, 3, 1] })).toEqual({
    listingsTextSize: 14,
    sagaPicks: [3, 1],
  });
  const ids = ['a', '', 'a', 5, 'b', ...'cdefghijkl'];
  const many = Array.from({ length: 30 }, (_, viewer) => [slotKey(viewer), { ids, mode: 'odd', at: viewer }]);
  const unsound = [
    [slotKey(1).toUpperCase(), { ids, at: 99 }],
    ['__proto__', { ids, at: 99 }],
    [slotKey(40), { ids, at: 'now' }],
  ];
  const { multiview = {} } = cleanLocalPrefs({ multiview: Object.fromEntries([...many, ...unsound]) });
  expect(Object.keys(multiview)).toEqual(Array.from({ length: 24 }, (_, place) => slotKey(29 - place)));
  expect(multiview[slotKey(29)]).toEqual({ ids: [...'abcdefghi'], mode: 'grid', at: 29 });
});

test('a value set before the stored ones were read wins over them and is written with them', async () => {
  const shelf = fakeStore({ [LOCAL_PREFS_KEY]: '{"listingsTextSize":24,"sagaPicks":[1]}' });
  const store = new LocalPrefsStore(() => shelf);
  const heard = vi.fn();
  store.subscribe(heard);
  await store.set({ listingsTextSize: 0 });
  expect(heard).not.toHaveBeenCalled();
  const writing = store.set({ sagaPicks: [2] });
  expect([store.peek().sagaPicks, store.hydrated()]).toEqual([[2], false]);
  await writing;
  expect(JSON.parse(shelf.values.get(LOCAL_PREFS_KEY) ?? '')).toEqual({ listingsTextSize: 24, sagaPicks: [2] });
  await store.reset();
  expect([store.peek(), shelf.values.size]).toEqual([LOCAL_PREFS, 0]);
});

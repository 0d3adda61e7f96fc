import { expect, test, vi } from 'vitest';
import { installDevice } from '@/device';
import { fakeDevice } from '@/device/fake-device';
import { plainPath, snapshotPathFor, vlcSnapshotOk } from './snapshots';
import { reportVitals, type SightVitals, stepVitals, type VitalsEvent } from './vitals';

const after = (...events: VitalsEvent[]) => events.reduce<SightVitals>(stepVitals, {});
const id = 'door';

test('a camera is as well as its last sign says', () => {
  const shown = after({ type: 'attempt', id, at: 1000 }, { type: 'firstFrame', id, at: 2500 });
  expect(shown).toEqual({ attemptAt: null, online: true, lastSeen: 2500, startupMs: 1500 });
  expect(stepVitals(shown, { type: 'playing', id, at: 9000 })).toEqual({ ...shown, lastSeen: 9000 });
  expect(stepVitals(shown, { type: 'error', id, at: 9000 })).toEqual({ ...shown, online: false, lastFailure: 9000 });
  expect(after({ type: 'attempt', id, at: 3000 }, { type: 'firstFrame', id, at: 2000 }).startupMs).toBeUndefined();
  const rates = [812.6, 0, Number.NaN].map((kbps) => ({ type: 'bandwidth', id, kbps }) as const);
  expect(after(...rates)).toEqual({ kbps: 813 });
});

test('the health of all cameras is kept together, whatever was kept before', async () => {
  vi.useFakeTimers();
  const set = vi.fn(async (_key: string, _text: string) => {});
  const store = { ...fakeDevice().store, get: async () => '{broken', set };
  installDevice(fakeDevice({ store }));
  reportVitals({ type: 'playing', id, at: 1 });
  reportVitals({ type: 'error', id: 'yard', at: 2 });
  await vi.advanceTimersByTimeAsync(2000);
  vi.useRealTimers();
  expect(set).toHaveBeenCalledTimes(1);
  expect(JSON.parse(set.mock.lastCall?.[1] ?? '')).toEqual({
    door: { online: true, lastSeen: 1 },
    yard: { online: false, lastFailure: 2, attemptAt: null },
  });
});

test('no camera’s id leads out of the folder of the stills', () => {
  expect(snapshotPathFor('FILE:///stills//', '../../a b', 7)).toBe('/stills/______a_b-7.jpg');
  expect(snapshotPathFor('/stills', '', 7)).toBe('/stills/camera-7.jpg');
  expect(plainPath('/stills/1.jpg')).toBe('/stills/1.jpg');
  expect([vlcSnapshotOk({ path: 'a' }), vlcSnapshotOk({ path: 'a', success: false }), vlcSnapshotOk({})]).toEqual([
    true,
    false,
    false,
  ]);
});

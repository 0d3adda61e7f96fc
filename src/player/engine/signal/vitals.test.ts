import { afterEach, expect, test, vi } from 'vitest';
import { fakeStore } from '@/device/fake-device';
import { createVitalsStore, reduceVitals, type VitalsEvent, type VitalsMap } from './vitals';

afterEach(() => void vi.useRealTimers());

const id = 'door';
const after = (...events: VitalsEvent[]) => events.reduce<VitalsMap>(reduceVitals, {});

test('a camera is online or offline by its latest report, but one failed probe soon after a picture doesn’t count', () => {
  const shown = after({ type: 'attempt', id, at: 1000 }, { type: 'firstFrame', id, at: 1850 });
  expect(shown).toEqual({ door: { state: 'online', lastSeenAt: 1850, startupMs: 850 } });
  const probe = (at: number) => reduceVitals(shown, { type: 'probe', id, at, ok: false });
  expect(probe(31_849)).toBe(shown);
  expect(probe(31_850).door).toMatchObject({ state: 'offline', lastFailAt: 31_850 });
  expect(reduceVitals(shown, { type: 'error', id, at: 1900 }).door?.state).toBe('offline');
  expect(after({ type: 'attempt', id, at: 9 }, { type: 'firstFrame', id, at: 3 }).door?.startupMs).toBeUndefined();
  for (const kbps of [0, -1, Number.NaN]) expect(reduceVitals(shown, { type: 'bandwidth', id, kbps })).toBe(shown);
  expect(reduceVitals(shown, { type: 'forget', id })).toEqual({});
  expect(reduceVitals(shown, { type: 'forget', id: 'toString' })).toBe(shown);
});

test('the health of playing cameras is kept although their reports never pause', async () => {
  vi.useFakeTimers();
  const storage = fakeStore({ '@tarn/vitals': '{"yard":{"state":"offline","attemptAt":5},"odd":7}' });
  const store = createVitalsStore(storage);
  await store.ready();
  expect(store.get()).toEqual({ yard: { state: 'offline' } });
  const kept = () => storage.values.get('@tarn/vitals') ?? '';
  for (let second = 0; second < 29; second++) {
    store.report({ type: 'playing', id, at: second });
    await vi.advanceTimersByTimeAsync(1000);
  }
  expect(kept()).not.toContain('door');
  store.report({ type: 'attempt', id, at: 29 });
  await vi.advanceTimersByTimeAsync(1000);
  expect(JSON.parse(kept())).toEqual({ yard: { state: 'offline' }, door: { state: 'online', lastSeenAt: 28 } });
});

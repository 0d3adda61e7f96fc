import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { fakeStore } from '@/device/fake-device';

const KEY = '@tarn/session-trail';
const START = new Date(2026, 0, 5, 7, 8, 9, 10).getTime();

beforeEach(() => {
  vi.useFakeTimers({ now: START });
  vi.resetModules();
});
afterEach(() => vi.useRealTimers());

/** A run of the application over what an earlier one left. */
async function run(stored?: string) {
  const store = fakeStore(stored === undefined ? {} : { [KEY]: stored });
  const write = vi.spyOn(store, 'set');
  const trail = await import('./crumbs');
  const read = () => JSON.parse(store.values.get(KEY) ?? 'null');
  return { ...trail, store, write, read };
}

test('the crumbs of the last run can be read after a restart, without damaged ones', async () => {
  const old = { t: 1, tag: 'play', msg: 'end' };
  const trail = await run(
    JSON.stringify({ previous: [{ t: 0, tag: 'x', msg: 'gone' }], current: [null, { t: 'x' }, old] }),
  );
  trail.crumbs('perf', 'early');
  await trail.initVisitCrumbs(trail.store);
  expect(trail.getPreviousCrumbs()).toEqual([old]);
  expect(trail.read()).toEqual({ previous: [old], current: [{ t: START, tag: 'perf', msg: 'early' }] });
  expect(trail.formatCrumbs()).toMatch(
    /^── previous run ──\n\S+ \[play\] end\n\n── this run ──\n07:08:09\.010 \[perf\] early$/,
  );
});

test.each(['not json', 'null', '{"current":7}'])('an unreadable record (%s) is no previous run', async (stored) => {
  const trail = await run(stored);
  await trail.initVisitCrumbs(trail.store);
  expect(trail.getPreviousCrumbs()).toEqual([]);
  expect(trail.read()).toEqual({ previous: [], current: [] });
});

test('crumbs are masked, keep their data and are written once in 800 ms', async () => {
  const trail = await run();
  await trail.initVisitCrumbs(() => trail.store);
  trail.write.mockClear();
  const heard = vi.fn();
  trail.admitCrumbs(heard);
  const cycle: { self?: unknown } = {};
  cycle.self = cycle;
  vi.advanceTimersByTime(100);
  trail.crumbs(trail.PLAY_CRUMB, 'link https://a.test/x?y=1', { ms: 12 });
  vi.advanceTimersByTime(100);
  trail.crumbs('mv', 'tile', cycle);
  expect(heard).toHaveBeenCalledTimes(2);
  vi.advanceTimersByTime(599);
  expect(trail.write).not.toHaveBeenCalled();
  vi.advanceTimersByTime(1);
  expect(trail.write).toHaveBeenCalledTimes(1);
  expect(trail.read().current.map((crumb: { msg: string }) => crumb.msg)).toEqual([
    'link https://a.test/… {"ms":12}',
    'tile',
  ]);

  trail.clearCrumbs();
  expect(trail.read()).toEqual({ previous: [], current: [] });
});

test('a clock that is set back delays no write', async () => {
  const trail = await run();
  await trail.initVisitCrumbs(trail.store);
  vi.setSystemTime(START - 3_600_000);
  trail.crumbs('play', 'a');
  vi.advanceTimersByTime(800);
  expect(trail.read().current).toHaveLength(1);
});

test('the newest 200 stay, in a new list each time', async () => {
  const trail = await run();
  for (let place = 0; place < 201; place += 1) trail.crumbs('play', `${place}`);
  const list = trail.getCrumbs();
  expect([list.length, list[0]?.msg, list.at(-1)?.msg]).toEqual([200, '1', '200']);
  trail.crumbs('play', 'next');
  expect(trail.getCrumbs()).not.toBe(list);
  expect(list.at(-1)?.msg).toBe('200');
});

test('missing or failing storage causes no fault', async () => {
  const trail = await run();
  await trail.initVisitCrumbs(() => {
    throw new Error('no storage');
  });
  const broken = () => Promise.reject(new Error('broken'));
  Object.assign(trail.store, { get: broken, set: broken });
  await trail.initVisitCrumbs(trail.store);
  trail.crumbs('play', 'a');
  expect(trail.getCrumbs()).toHaveLength(1);
});

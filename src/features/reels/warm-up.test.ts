import { expect, test } from 'vitest';
import { sectionForTab, sectionsInOrder } from './browse';
import { quietGate, runWarmup, warmKind } from './warm-up';

/** A clock that a sleep moves on; `keys` are the times at which the viewer presses one. */
function restingViewer(keys: number[], busyUntil = 0, leavesAt = Number.POSITIVE_INFINITY) {
  let now = 0;
  const gate = quietGate({
    now: () => now,
    sleep: async (ms) => {
      now += ms;
    },
    lastInput: () => Math.max(...keys.filter((at) => at <= now)),
    busy: () => now < busyUntil,
    alive: () => now < leavesAt,
  });
  return async () => [await gate(), now];
}

test('the gate opens two quiet seconds after the last key, when nothing is being fetched', async () => {
  expect(await restingViewer([0])()).toEqual([true, 2000]);
  expect(await restingViewer([0, 1000, 2500])()).toEqual([true, 4500]);
  expect(await restingViewer([0], 5000)()).toEqual([true, 6000]);
  const everySecond = Array.from({ length: 60 }, (_, second) => second * 1000);
  expect(await restingViewer(everySecond, 0, 30_000)()).toEqual([false, 30_000]);
});

test('a run ends after four rails with titles or eight tries, and stops with its gate', async () => {
  const rows = Array.from({ length: 12 }, (_, id) => ({ id }));
  const run = async (titlesIn: (id: number) => number, gates = 99) => {
    const tried: number[] = [];
    const source = {
      rows: async () => rows,
      rail: async (id: number) => {
        tried.push(id);
        return titlesIn(id);
      },
    };
    return [await runWarmup(source, async () => gates-- > 0), tried.length];
  };
  expect(await run(() => 15)).toEqual(['done', 4]);
  expect(await run((id) => (id < 2 ? 15 : 0))).toEqual(['done', 8]);
  expect(await run(() => 15, 3)).toEqual(['stopped', 2]);
  const broken = () => {
    throw new Error('The service is away');
  };
  expect(await run(broken)).toEqual(['failed', 1]);
});

test('only films or series as the first tab are warmed', () => {
  expect(sectionForTab('channels')).toBe('reruns');
  const kindOf = (...order: string[]) => warmKind(sectionsInOrder(order));
  expect([kindOf('unknown', 'zvcds1bghk', 'zv8agmhg8n'), kindOf('channels', 'zv8agmhg8n'), kindOf()]).toEqual([
    'saga',
    null,
    null,
  ]);
});

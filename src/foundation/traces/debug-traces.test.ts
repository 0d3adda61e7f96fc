import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { fakeStore } from '@/device/fake-device';

const originals = { ...console };

beforeEach(() => {
  vi.useFakeTimers();
  vi.resetModules();
  console.warn = () => {};
});
afterEach(() => {
  vi.useRealTimers();
  Object.assign(console, originals);
});

test('captured output is masked, folded when repeated, and readable after a restart', async () => {
  const store = fakeStore({ '@tarn/debug-traces': '{"not":"a list"}' });
  const first = await import('./debug-traces');
  first.installConsoleClip();
  await first.bootDebugTraceRetention(store);
  console.warn('before capture');
  first.setDebugTraceCapturing(true);
  for (let times = 0; times < 3; times += 1) console.warn('token: abc', { tries: 1 }, new TypeError('odd'));
  first.setDebugTraceCapturing(false);
  console.warn('after capture');
  const entries = first.readDebugTraces();
  expect(entries).toEqual([
    expect.objectContaining({ level: 'warn', message: 'token=*** {"tries":1} TypeError: odd', count: 3 }),
  ]);
  await vi.advanceTimersByTimeAsync(2000);

  vi.resetModules();
  const second = await import('./debug-traces');
  await second.bootDebugTraceRetention(store);
  expect(second.readPreviousDebugTraces()).toEqual(entries);
  expect(second.readDebugTraces()).toEqual([]);
});

test('a listener that logs starts no endless round', async () => {
  const traces = await import('./debug-traces');
  traces.installConsoleClip();
  traces.setDebugTraceCapturing(true);
  traces.admitDevLogs(() => console.warn('heard'));
  console.warn('first');
  expect(traces.readDebugTraces().map(({ message }) => message)).toEqual(['first']);
});

import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { lineMeter } from './line-meter';

beforeEach(() => vi.useFakeTimers());
afterEach(() => {
  vi.useRealTimers();
  vi.unstubAllGlobals();
});

/** The readings, once every probe's time has run out. */
async function settled<Reading>(readings: Reading): Promise<Awaited<Reading>> {
  await vi.advanceTimersByTimeAsync(PROBE.timeoutMs);
  return await readings;
}

const PROBE = { url: 'https://outpost.demo.test/large', maxBytes: 3000, timeoutMs: 300, group: 'check' };

/** A body that comes in pieces of 1000 bytes; after the last one it stays open. */
function serve(pieces: number, everyMs: number) {
  vi.stubGlobal('fetch', async (_url: string, { signal }: { signal: AbortSignal }) => {
    let sent = 0;
    const body = new ReadableStream({
      start: (stream) => signal.addEventListener('abort', () => stream.error(new Error('aborted'))),
      pull: async (stream) => {
        if (sent++ >= pieces) return new Promise(() => {});
        await new Promise((done) => setTimeout(done, everyMs));
        if (!signal.aborted) stream.enqueue(new Uint8Array(1000));
        return undefined;
      },
    });
    return new Response(body, { status: 200 });
  });
}

test('a rate counts what comes after the first bytes, and also when the time runs out', async () => {
  serve(9, 20);
  const reading = await settled(lineMeter().measure({ ...PROBE, skipBytes: 500 }));
  expect(reading?.status).toBe(200);
  // 1000 bytes every 20 ms.
  expect(reading?.mbps).toBeCloseTo(0.4);
  serve(2, 20);
  const cutOff = await settled(lineMeter().measure(PROBE));
  expect(cutOff?.mbps).toBeGreaterThan(0);
});

test('an ended group gives no readings, another goes on', async () => {
  serve(9, 20);
  const meter = lineMeter();
  const readings = [meter.measure(PROBE), meter.measure({ ...PROBE, group: 'other' })];
  meter.abort('check');
  expect(await settled(Promise.all(readings))).toEqual([null, expect.objectContaining({ status: 200 })]);
  expect(await meter.measure({ ...PROBE, url: 'file:///etc' })).toBeNull();
});

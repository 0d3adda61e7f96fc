import type { BufferRecord } from '@/device';
import { STATION_BACKOFF_SEC } from '../watch/freeze-step';
import type { LadderFacts } from './engine-options';

/** Milliseconds. */
const PLANS = {
  vod: { aheadMs: 50_000, refillMs: 25_000, startMs: 5000 },
  vodLow: { aheadMs: 32_000, refillMs: 28_000, startMs: 5000 },
  live: { aheadMs: 8000, refillMs: 4000, startMs: 1500 },
} as const;

/** Live playback stays so far behind the live edge and never changes its speed to get there. */
const LIVE_HOLD = {
  targetOffsetMs: STATION_BACKOFF_SEC * 1000,
  minOffsetMs: 12_000,
  minPlaybackSpeed: 1,
  maxPlaybackSpeed: 1,
} as const;

/** The bandwidth that is expected before any was measured, in bits per second. */
export const AUTO_START_BPS = 8_000_000;

const BIG_HEAP_BYTES = 384 * 1024 ** 2;
const HEAP_SHARE = 0.4;
const BIG_HEAP_SHARE = 0.6;
const BACK_BUFFER_MAX_MS = 90_000;
const BACK_BUFFER_MIN_MS = 20_000;
const BACK_BUFFER_MARGIN_SEC = 10;

interface ExoFacts extends LadderFacts {
  /** The settings below mean something to Android's engine only. */
  android: boolean;
  tier: string;
  live: boolean;
  heapBytes: number | null;
}

export function bufferPlan(tier: string, live: boolean): BufferRecord {
  const { aheadMs, refillMs, startMs } = PLANS[live ? 'live' : tier === 'low' ? 'vodLow' : 'vod'];
  return {
    minBufferMs: Math.max(refillMs, startMs),
    maxBufferMs: aheadMs,
    bufferForPlaybackMs: startMs,
    bufferForPlaybackAfterRebufferMs: startMs,
  };
}

/** The media behind the play position that fits into the share of the heap which the engine may fill. */
function sizedBackBuffer(heapBytes: number, capBps: number, minBufferMs: number): number {
  const seconds = (heapBytes * HEAP_SHARE * 8) / capBps - minBufferMs / 1000 - BACK_BUFFER_MARGIN_SEC;
  const ms = Math.min(Math.floor(seconds) * 1000, BACK_BUFFER_MAX_MS);
  return ms < BACK_BUFFER_MIN_MS ? 0 : ms;
}

function heapRoom(
  { tier, heapBytes, topBps, pinBps }: ExoFacts,
  minBufferMs: number,
): Pick<BufferRecord, 'backBufferDurationMs' | 'maxHeapAllocationPercent'> {
  const heap = tier !== 'low' && heapBytes && heapBytes > 0 ? heapBytes : null;
  if (heap && heap >= BIG_HEAP_BYTES) {
    return { backBufferDurationMs: BACK_BUFFER_MAX_MS, maxHeapAllocationPercent: BIG_HEAP_SHARE };
  }
  const rates = [topBps, pinBps].filter((bps): bps is number => bps !== null && bps > 0);
  return {
    backBufferDurationMs: heap && rates.length > 0 ? sizedBackBuffer(heap, Math.min(...rates), minBufferMs) : 0,
    maxHeapAllocationPercent: HEAP_SHARE,
  };
}

function startBps(pin: number | null | undefined): number {
  return pin && pin > 0 ? 2 * pin : AUTO_START_BPS;
}

/** The plan with what the system engine needs to know besides. */
export function exoBuffer(plan: BufferRecord, facts: ExoFacts): BufferRecord {
  if (!facts.android) return plan;
  return {
    ...plan,
    ...(!facts.live && heapRoom(facts, plan.minBufferMs ?? 0)),
    initialBitrate: startBps(facts.pinBps),
    ...(facts.live && { live: LIVE_HOLD }),
  };
}

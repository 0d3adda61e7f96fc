import type { PictureRange } from './picture-range';

/** The lowest measured rate at which a showing opens in HDR, in bits per second. */
const AUTO_HDR_MIN_BPS = 6_000_000;

/** What the line gave to the showing that was measured last. */
let memory: { key: string; peak: number; top: boolean } | null = null;

export function noteAutoRate(key: string, bps: number, topRungBps: number | null): void {
  if (!(bps > 0)) return;
  const top = topRungBps !== null && topRungBps > 0 && bps >= topRungBps;
  const known = memory?.key === key ? memory : null;
  memory = { key, peak: Math.max(bps, known?.peak ?? 0), top: top || known?.top === true };
}

export function openingRange(): PictureRange {
  return !memory || memory.top || memory.peak >= AUTO_HDR_MIN_BPS ? 'hdr' : 'sdr';
}

export function forgetAutoRates(): void {
  memory = null;
}

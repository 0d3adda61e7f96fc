import type { LineMeter } from '@/device';
import type { Outpost, OutpostRoster, Sounding } from './outposts';

export const QUICK = { maxBytes: 65_536, timeoutMs: 5000, tries: 3 } as const;
const BULK = { maxBytes: 8_388_608, skipBytes: 1_048_576, timeoutMs: 20_000 } as const;
const ROUND = { lanes: 2, most: 30, perSide: 2, extra: 1 } as const;

/** Turns true once the caller wants no more results. */
export type StopTest = () => boolean;

const never: StopTest = () => false;
const answered = (status: number) => status >= 200 && status < 300;
const oneDecimal = (value: number) => Math.round(value * 10) / 10;

/** Works on a few items at a time. Results keep their order, undefined where a stop came before the item. */
export async function inLanes<Item, Result>(
  items: readonly Item[],
  lanes: number,
  work: (item: Item) => Promise<Result>,
  stopped = never,
): Promise<(Result | undefined)[]> {
  const results = new Array<Result | undefined>(items.length).fill(undefined);
  let next = 0;
  const lane = async () => {
    while (next < items.length && !stopped()) {
      const place = next++;
      results[place] = await work(items[place] as Item);
    }
  };
  await Promise.all(Array.from({ length: Math.max(1, Math.min(lanes, items.length)) }, lane));
  return results;
}

function median(values: readonly number[]): number | null {
  if (values.length === 0) return null;
  const sorted = [...values].sort((one, other) => one - other);
  const middle = sorted.length >> 1;
  const upper = sorted[middle] as number;
  return Math.round(sorted.length % 2 ? upper : ((sorted[middle - 1] as number) + upper) / 2);
}

/** Milliseconds to the first byte. */
export async function soundQuick(
  meter: LineMeter,
  { quickUrl }: Outpost,
  group: string,
  tries: number = QUICK.tries,
  stopped = never,
): Promise<number | null> {
  const { maxBytes, timeoutMs } = QUICK;
  const times: number[] = [];
  for (let attempt = 0; attempt < tries && !stopped(); attempt++) {
    const reading = await meter.measure({ url: quickUrl, maxBytes, timeoutMs, group });
    if (!reading) break;
    if (answered(reading.status)) times.push(reading.firstByteMs);
  }
  return median(times);
}

/** Megabits per second. */
export async function bulkRate(meter: LineMeter, { bulkUrl }: Outpost, group: string): Promise<number | null> {
  if (!bulkUrl) return null;
  const reading = await meter.measure({ url: bulkUrl, ...BULK, group });
  return reading && answered(reading.status) && reading.mbps !== null ? oneDecimal(reading.mbps) : null;
}

interface QuickResult {
  outpost: Outpost;
  ttfb: number | null;
}

/** The quickest of each side, and one at random so that the others are measured now and then. */
export function pickBulk(entries: readonly QuickResult[], random: () => number = Math.random): Outpost[] {
  const candidates = entries
    .filter(({ outpost, ttfb }) => ttfb !== null && outpost.bulkUrl !== null)
    .sort((one, other) => (one.ttfb as number) - (other.ttfb as number))
    .map(({ outpost }) => outpost);
  const onDemand = candidates.filter(({ sides }) => sides.includes('vod')).slice(0, ROUND.perSide);
  const others = candidates.filter(({ sides }) => !sides.includes('vod')).slice(0, ROUND.perSide);
  const picked = [...onDemand, ...others];
  const rest = candidates.filter((outpost) => !picked.includes(outpost));
  for (let extra = 0; extra < ROUND.extra && rest.length > 0; extra++) {
    picked.push(...rest.splice(Math.min(rest.length - 1, Math.floor(random() * rest.length)), 1));
  }
  return picked;
}

export function toSounding({ id }: Outpost, ttfb: number | null, mbps: number | null | undefined): Sounding {
  return ttfb === null ? { id, ok: false } : { id, ok: true, ttfb, ...(mbps != null && { mbps }) };
}

/** One round in the background; null when it was stopped. */
export async function soundRound(
  { outposts }: OutpostRoster,
  { meter, group, stopped, random }: { meter: LineMeter; group: string; stopped: StopTest; random?: () => number },
): Promise<Sounding[] | null> {
  const set = outposts.slice(0, ROUND.most);
  const quick = (outpost: Outpost) => soundQuick(meter, outpost, group, QUICK.tries, stopped);
  const times = await inLanes(set, ROUND.lanes, quick, stopped);
  const entries = set.map((outpost, place) => ({ outpost, ttfb: times[place] ?? null }));
  const rates = new Map<string, number>();
  for (const outpost of pickBulk(entries, random)) {
    if (stopped()) return null;
    const rate = await bulkRate(meter, outpost, group);
    if (rate !== null) rates.set(outpost.id, rate);
  }
  return stopped() ? null : entries.map(({ outpost, ttfb }) => toSounding(outpost, ttfb, rates.get(outpost.id)));
}

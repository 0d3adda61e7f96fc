import type { LineMeter } from '@/device';
import { type Outpost, type OutpostRoster, SIDES, type Side, type Sounding } from './outposts';
import { bulkRate, inLanes, QUICK, type StopTest, soundQuick, toSounding } from './probes';

export const CHECK = {
  nearest: 5,
  most: 30,
  lanes: 2,
  rows: 3,
  tries: 5,
  wins: 3,
  incidentTries: 3,
  incidentWins: 1,
} as const;
export const CHECK_GROUP = 'check';

/** The quick probes' share of the progress. */
const QUICK_SHARE = 0.4;

export interface CheckRow {
  id: string;
  label: string;
  ttfb: number | null;
  mbps: number | null;
}

export interface CheckSide {
  side: Side;
  rows: readonly CheckRow[];
}

export interface LineCheckResult {
  groups: readonly CheckSide[];
  soundings: readonly Sounding[];
}

export type LineCheckRun =
  { kind: 'finished'; result: LineCheckResult } | { kind: 'stopped' } | { kind: 'unavailable' };

interface CheckOptions {
  sides?: readonly Side[];
  /** Rates measured for a side at most. */
  tries?: number;
  /** Rates after which a side is measured enough. */
  wins?: number;
}

interface CheckContext {
  stopped: StopTest;
  onProgress?: (share: number) => void;
  group?: string;
}

export function gradeRate(mbps: number): 'poor' | 'fair' | 'good' {
  if (mbps <= 9.99) return 'poor';
  return mbps <= 29.99 ? 'fair' : 'good';
}

/** Shows only the last part of the address: enough to tell servers apart, without giving any address away. */
export function outpostLabel({ id, ip }: Pick<Outpost, 'id' | 'ip'>): string {
  return `•.${ip.split(/[.:]/).filter(Boolean).at(-1) ?? id}`;
}

const serves = (side: Side) => (outpost: Outpost) => outpost.sides.includes(side);

/** The nearest of each side, then whatever else there is. */
export function checkSet({ outposts }: OutpostRoster, sides: readonly Side[] = SIDES): Outpost[] {
  const nearest = sides.flatMap((side) => outposts.filter(serves(side)).slice(0, CHECK.nearest));
  return [...new Set([...nearest, ...outposts])].slice(0, CHECK.most);
}

/** Null when there is nothing to measure, or the check was stopped. */
export async function runOutpostCheck(
  roster: OutpostRoster,
  { meter, group = CHECK_GROUP, stopped, onProgress }: CheckContext & { meter: LineMeter },
  { sides = SIDES, tries = CHECK.tries, wins = CHECK.wins }: CheckOptions = {},
): Promise<LineCheckResult | null> {
  const used = sides.filter((side) => roster.outposts.some(serves(side)));
  const set = checkSet(roster, used.length > 0 ? used : SIDES);
  if (set.length === 0) return null;
  const tell = (share: number) => onProgress?.(Math.min(1, Math.max(0, share)));

  tell(0);
  let done = 0;
  const quick = async (outpost: Outpost) => {
    const time = await soundQuick(meter, outpost, group, QUICK.tries, stopped);
    done += 1;
    tell((done / set.length) * QUICK_SHARE);
    return time;
  };
  const results = await inLanes(set, CHECK.lanes, quick, stopped);
  const times = new Map(set.map((outpost, place) => [outpost.id, results[place] ?? null]));
  const timeOf = ({ id }: Outpost) => times.get(id) ?? null;

  // Shared by the sides, so that nothing is measured twice.
  const rates = new Map<string, number | null>();
  const groups: CheckSide[] = [];
  for (const [place, side] of used.entries()) {
    const candidates = set
      .filter((outpost) => serves(side)(outpost) && timeOf(outpost) !== null)
      .sort((one, other) => (timeOf(one) as number) - (timeOf(other) as number));
    const winners: Outpost[] = [];
    let probes = 0;
    for (const outpost of candidates) {
      if (winners.length >= wins || probes >= tries) break;
      if (!outpost.bulkUrl) continue;
      if (!rates.has(outpost.id)) {
        if (stopped()) return null;
        probes += 1;
        rates.set(outpost.id, await bulkRate(meter, outpost, group));
      }
      if (rates.get(outpost.id) != null) winners.push(outpost);
      tell(QUICK_SHARE + ((place + Math.min(1, probes / tries)) / used.length) * (1 - QUICK_SHARE));
    }
    const best = [...winners, ...candidates.filter((outpost) => !winners.includes(outpost))].slice(0, CHECK.rows);
    groups.push({
      side,
      rows: best.map((outpost) => ({
        id: outpost.id,
        label: outpostLabel(outpost),
        ttfb: timeOf(outpost),
        mbps: rates.get(outpost.id) ?? null,
      })),
    });
  }
  if (stopped()) return null;
  tell(1);
  return { groups, soundings: set.map((outpost) => toSounding(outpost, timeOf(outpost), rates.get(outpost.id))) };
}

export async function runLineCheck(
  {
    meter,
    fetchRoster,
    ...context
  }: CheckContext & { meter: LineMeter | null; fetchRoster: () => Promise<OutpostRoster | null> },
  options?: CheckOptions,
): Promise<LineCheckRun> {
  if (!meter) return { kind: 'unavailable' };
  const roster = await fetchRoster();
  if (context.stopped()) return { kind: 'stopped' };
  if (!roster || roster.outposts.length === 0) return { kind: 'unavailable' };
  const result = await runOutpostCheck(roster, { ...context, meter }, options);
  if (context.stopped()) return { kind: 'stopped' };
  return result ? { kind: 'finished', result } : { kind: 'unavailable' };
}

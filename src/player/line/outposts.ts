import { endpointOf, isRecord, StatusFault, trimmedIn, valueFor, type WireAgent } from '@/foundation';

export const DIAGNOSTICS_ROUTE = { outposts: 'zep04iwcg8', soundings: 'zepqj8zy0q', snag: 'zepl0r1vrs' } as const;

const SIDE_VALUE = { vod: 'zve41m44gv', live: 'zv004tvdpz', sport: 'zv47ivyo9u' } as const;
/** Smaller numbers are seconds. */
const FIRST_MILLISECONDS = 1e12;
const TOO_MANY = 429;

export type Side = keyof typeof SIDE_VALUE;

/** In the order in which they are shown and told apart. */
export const SIDES: readonly Side[] = ['vod', 'live', 'sport'];

/** One of the service's media servers, with two files to measure it by. */
export interface Outpost {
  id: string;
  ip: string;
  sides: readonly Side[];
  quickUrl: string;
  bulkUrl: string | null;
}

export interface OutpostRoster {
  /** The latest measurements that the service holds. */
  measuredAt: number | null;
  /** The nearest first. */
  outposts: readonly Outpost[];
}

export type Sounding = { id: string; ok: false } | { id: string; ok: true; ttfb: number; mbps?: number };

/** "limited": the service takes no more for now; "unsent": the measurements never reached it. */
export type SoundingOutcome = 'sent' | 'limited' | 'failed' | 'unsent';

const probeUrl = (value: unknown) => {
  const url = trimmedIn(value);
  return url && /^https:\/\/\S+$/i.test(url) ? url : null;
};

export function sideOf(kind: string): Side | null {
  const name = kind.trim().toLowerCase();
  return SIDES.find((side) => name !== '' && valueFor(SIDE_VALUE[side]).toLowerCase() === name) ?? null;
}

function readMoment(value: unknown): number | null {
  const time = typeof value === 'string' && value.trim() ? Date.parse(value) : value;
  if (typeof time !== 'number' || !Number.isFinite(time) || time <= 0) return null;
  return typeof value === 'number' && time < FIRST_MILLISECONDS ? time * 1000 : time;
}

function readOutpost(entry: unknown): Outpost | null {
  if (!isRecord(entry)) return null;
  const urls = isRecord(entry.probe_urls) ? entry.probe_urls : {};
  const ip = trimmedIn(entry.ip);
  const quickUrl = probeUrl(urls.empty);
  if (!ip || !quickUrl) return null;
  const kinds = Array.isArray(entry.kinds) ? entry.kinds.filter((kind) => typeof kind === 'string') : [];
  const sides = [...new Set(kinds.flatMap((kind) => sideOf(kind) ?? []))];
  return { id: trimmedIn(entry.id) ?? ip, ip, sides, quickUrl, bulkUrl: probeUrl(urls.large) };
}

export function readOutpostRoster(reply: unknown): OutpostRoster {
  const { measured_at, servers } = isRecord(reply) ? reply : {};
  const outposts = new Map<string, Outpost>();
  for (const entry of Array.isArray(servers) ? servers : []) {
    const outpost = readOutpost(entry);
    if (outpost && !outposts.has(outpost.id)) outposts.set(outpost.id, outpost);
  }
  return { measuredAt: readMoment(measured_at), outposts: [...outposts.values()] };
}

/** Null when there is none to be had, whatever the reason. */
export async function fetchOutposts(agent: WireAgent): Promise<OutpostRoster | null> {
  const route = endpointOf(DIAGNOSTICS_ROUTE.outposts);
  if (!route) return null;
  try {
    const url = agent.hostBook.apiUrl(route);
    return readOutpostRoster(await agent.fetchUrl({ method: 'GET', url, bare: false, quiet: true }));
  } catch {
    return null;
  }
}

export async function postSoundings(agent: WireAgent, results: readonly Sounding[]): Promise<SoundingOutcome> {
  const route = endpointOf(DIAGNOSTICS_ROUTE.soundings);
  if (!route || results.length === 0) return 'unsent';
  try {
    const url = agent.hostBook.apiUrl(route);
    await agent.fetchUrl({ method: 'POST', url, body: { results }, bare: false, quiet: true });
    return 'sent';
  } catch (fault) {
    if (!(fault instanceof StatusFault)) return 'unsent';
    return fault.status === TOO_MANY ? 'limited' : 'failed';
  }
}

import { device } from '@/device';
import { crumbs, PLAY_CRUMB } from '@/foundation';
import { linkTail } from './link-tail';

/** Long enough for the engine to have noted the fetches before the first picture. */
export const FETCH_LOG_SETTLE_MS = 2000;
const FETCH_LOG_MAX = 40;
export const CLIP_FETCH_LOG_MAX = 12;

/** One network fetch of a load, as the system engine tells it. */
interface FetchLogEntry {
  url?: string;
  /** Milliseconds since the epoch. */
  startedAt?: number;
  /** Milliseconds. */
  took?: number;
  bytes?: number;
  status?: number;
  error?: string;
}

export interface FetchLog {
  entries: readonly FetchLogEntry[];
}

export interface FetchLogOptions {
  why: string;
  sourceUri: string | null;
  /** Milliseconds since the epoch, here and below. */
  pictureAt?: number;
  /** Earlier fetches are left out: of a load without a tag the engine tells all that it has ever fetched. */
  openAt?: number;
  /** Later fetches are left out. */
  closeAt?: number;
  max?: number;
}

/** The log of a load, or null where the engine keeps none. */
export async function readFetchLog(tag: number | null): Promise<FetchLog | null> {
  try {
    const log = (await device().video.readFetchLog?.(tag ?? -1)) as Partial<FetchLog> | null | undefined;
    return Array.isArray(log?.entries) ? { entries: log.entries } : null;
  } catch {
    // The log only helps a report; a playback doesn't depend on it.
    return null;
  }
}

/** A headline, then the latest fetches of the window, each with its time since the first one. */
export function fetchLogLines(log: FetchLog, options: FetchLogOptions): string[] {
  const { why, sourceUri, pictureAt, openAt = 0, closeAt = Number.POSITIVE_INFINITY, max = FETCH_LOG_MAX } = options;
  const entries = log.entries
    .filter(({ startedAt = 0 }) => startedAt >= openAt && startedAt <= closeAt)
    .sort((one, other) => (one.startedAt ?? 0) - (other.startedAt ?? 0));
  const first = entries[0]?.startedAt;
  if (max < 1 || first === undefined) return [];
  const picture = pictureAt === undefined ? '' : `, picture after ${pictureAt - first} ms`;
  const headline = `fetches (${why}) of ${linkTail(sourceUri) ?? 'stream'}: ${entries.length}${picture}`;
  return [headline, ...entries.slice(Math.max(0, entries.length - max + 1)).map((entry) => entryLine(entry, first))];
}

function entryLine({ url, startedAt = 0, took, bytes, status, error }: FetchLogEntry, first: number): string {
  const facts = [
    `+${startedAt - first} ms`,
    linkTail(url) ?? '?',
    error ?? status,
    took === undefined ? undefined : `${took} ms`,
    bytes === undefined ? undefined : `${Math.round(bytes / 1000)} kB`,
  ];
  return facts.filter((fact) => fact !== undefined).join(' · ');
}

export async function crumbFetchLog(tag: number | null, options: FetchLogOptions): Promise<void> {
  const log = await readFetchLog(tag);
  if (log) for (const line of fetchLogLines(log, options)) crumbs(PLAY_CRUMB, line);
}

/** One request of an engine; times in milliseconds since the epoch. */
interface FetchEntry {
  url: string;
  startedAt: number;
  took?: number;
  bytes?: number;
  status?: number;
  error?: string;
}

const LOADS_KEPT = 4;
const ENTRIES_KEPT = 60;

const loads = new Map<number, FetchEntry[]>();

export function noteFetch(load: number, entry: FetchEntry): void {
  const entries = loads.get(load) ?? [];
  loads.set(load, entries);
  entries.push(entry);
  if (entries.length > ENTRIES_KEPT) entries.shift();
  for (const oldest of loads.keys()) {
    if (loads.size <= LOADS_KEPT) break;
    loads.delete(oldest);
  }
}

/** The requests of one load, or those of all with -1. */
export async function readFetchLog(load: number): Promise<{ entries: FetchEntry[] }> {
  return { entries: load === -1 ? [...loads.values()].flat() : (loads.get(load) ?? []) };
}

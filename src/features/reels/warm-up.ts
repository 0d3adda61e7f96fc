import type { ReelsSection } from './browse';
import type { ReelKind } from './records.types';

/** Quiet time before each step, in milliseconds. */
export const WARM_QUIET_MS = 2000;
/** Categories looked at, at most. */
export const WARM_TRIES = 8;
/** Rails with titles after which a run ends. */
export const WARM_RAILS = 4;

interface QuietGateOptions {
  now: () => number;
  /** Waits, and may be woken early. */
  sleep: (ms: number) => Promise<void>;
  /** The time of the last remote key. */
  lastInput: () => number;
  busy: () => boolean;
  alive: () => boolean;
  quietMs?: number;
}

/** Answers later whether to go on. */
type Gate = () => Promise<boolean>;

interface WarmSource {
  rows: () => Promise<readonly { id: number }[]>;
  /** Fetches a category's first page and counts its titles. */
  rail: (id: number) => Promise<number>;
}

export function quietGate({ now, sleep, lastInput, busy, alive, quietMs = WARM_QUIET_MS }: QuietGateOptions): Gate {
  return async () => {
    while (alive()) {
      const remaining = lastInput() + quietMs - now();
      if (remaining <= 0 && !busy()) return true;
      await sleep(remaining > 0 ? remaining : quietMs);
    }
    return false;
  };
}

export async function runWarmup(source: WarmSource, gate: Gate): Promise<'done' | 'stopped' | 'failed'> {
  if (!(await gate())) return 'stopped';
  try {
    let warmed = 0;
    for (const { id } of (await source.rows()).slice(0, WARM_TRIES)) {
      if (!(await gate())) return 'stopped';
      if ((await source.rail(id)) > 0) warmed += 1;
      if (warmed === WARM_RAILS) break;
    }
    return 'done';
  } catch {
    // Nothing is shown: the section fetches for itself when it opens.
    return 'failed';
  }
}

export function warmKind(sections: readonly ReelsSection[]): ReelKind | null {
  const first = sections[0];
  return first === 'reel' || first === 'saga' ? first : null;
}

export function warmReady(state: {
  armed: boolean;
  open: boolean;
  offline: boolean;
  viewer: number | null;
  kind: ReelKind | null;
}): boolean {
  return state.armed && state.open && !state.offline && state.viewer !== null && state.kind !== null;
}

export function warmKey(viewer: number, kind: ReelKind): string {
  return `${viewer}:${kind}`;
}

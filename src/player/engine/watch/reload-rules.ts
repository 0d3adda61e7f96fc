import { isRecent } from '@/foundation';

export const RELINK_GAP_MS = 60_000;
export const IDLE_RELOAD_MS = 30 * 60_000;
/** A recording that ends earlier than this before its duration was cut off. */
const EARLY_END_SEC = 10;

/** The answer to a request for bytes that the file doesn't have; the link itself works. */
const RANGE_REFUSED = 416;

/** An absence of the application. Times in milliseconds. */
export interface Absence {
  /** `kept`: the playback went on in the background. */
  left: { at: number; kept: boolean };
  backAt: number;
  /** Null while it plays. */
  pausedAt: number | null;
  playingNow: boolean;
}

/** A link that dies again within a minute is not worth another one. */
export function relinkStep(lastRelinkAt: number | null, now: number): 'relink' | 'fault' {
  return lastRelinkAt !== null && isRecent(lastRelinkAt, RELINK_GAP_MS, now) ? 'fault' : 'relink';
}

export function vlcStallStep(retrySpent: boolean): 'fault' | 'retry' {
  return retrySpent ? 'fault' : 'retry';
}

/** A live stream has no end, and one without a known duration can't end early. */
export function endIsStall(live: boolean, posSec: number, durSec: number): boolean {
  return live || (Number.isFinite(durSec) && durSec > 0 && posSec < durSec - EARLY_END_SEC);
}

/** Since when nothing has played; null for a playback that went on all the time. */
function idleSince({ left, backAt, pausedAt, playingNow }: Absence): number | null {
  if (!left.kept) return Math.min(pausedAt ?? left.at, left.at);
  if (playingNow) return null;
  return pausedAt !== null && pausedAt <= backAt ? pausedAt : left.at;
}

/** Links don't live for ever. */
export function reloadsOnReturn(absence: Absence): boolean {
  const since = idleSince(absence);
  return since !== null && absence.backAt - since >= IDLE_RELOAD_MS;
}

/** Why the second engine failed, by the status that the stream's server gives; null without an answer. */
export function vlcFaultKind<Fallback extends string>(
  status: number | null,
  unplugged: boolean,
  fallback: Fallback,
): 'refused' | 'offline' | Fallback {
  if (status === null) return unplugged ? 'offline' : fallback;
  return status >= 400 && status !== RANGE_REFUSED ? 'refused' : fallback;
}

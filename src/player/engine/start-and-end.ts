import type { EndStep } from './playback.types';
import { isLive } from './showing';
import type { Showing } from './showing.types';

/** How often the engine tells its position. */
export const PROJECTOR_TICK_MS = 1000;
export const START_LAND_SLACK_SEC = 2;
/** An engine that plays on this far from the start has not followed the start seek, and won't. */
const START_LAND_GIVEUP_SEC = 6;

/** The second at which a mount starts; none for live showings and at the beginning. */
export function startSpot(showing: Showing, resumeSec: number | null, fallbackSec: number): number | null {
  if (isLive(showing)) return null;
  const spot = resumeSec ?? fallbackSec;
  return spot > 0 ? spot : null;
}

/** The second engine takes no start second: a seek brings it there. */
export function engineStartSec(vlcWished: boolean, spot: number | null): number | null {
  return !vlcWished && spot !== null && spot > 0 ? spot : null;
}

export function startSeekNeeded(target: number | null, engineStart: number | null): boolean {
  if (target === null) return false;
  return engineStart === null || Math.abs(target - engineStart) > START_LAND_SLACK_SEC;
}

export function startLanded(position: number, target: number | null): boolean {
  if (target === null || target <= 0) return true;
  return position >= target - START_LAND_SLACK_SEC || position > START_LAND_GIVEUP_SEC;
}

export function startSeekLanded(soughtSec: number, target: number | null): boolean {
  return target !== null && Math.abs(soughtSec - target) < START_LAND_SLACK_SEC;
}

export function endCounts(marks: { progressed: boolean; endHandled: boolean }): boolean {
  return marks.progressed && !marks.endHandled;
}

/** A replay that was started from a live station, and leads back to it. */
export const leadsToLive = (showing: Showing): boolean => showing.kind === 'rerun' && showing.backTo !== undefined;

/** Whether the player stays on the last picture. */
export function endHolds(live: boolean, rerunFromLive: boolean, dozeAtEnd: boolean): boolean {
  return live || (rerunFromLive && !dozeAtEnd);
}

export function rollOnStep(holds: boolean, rollOn: boolean, hasNext: boolean): EndStep {
  if (holds) return 'stay';
  return rollOn && hasNext ? 'next' : 'close';
}

export function bufferedMark(raw: number | null | undefined): number {
  return typeof raw === 'number' && Number.isFinite(raw) && raw > 0 ? raw : 0;
}

/** The buffered share of a seek bar, never shorter than what was played. */
export function aheadShare(bufferedSec: number, position: number, duration: number): number {
  if (!(duration > 0 && bufferedSec > 0)) return 0;
  const played = Number.isFinite(position) ? position : 0;
  return Math.min(1, Math.max(0, Math.max(bufferedSec, played) / duration));
}

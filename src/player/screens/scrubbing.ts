/** Steps of a paused playback, in seconds. */
export const SCRUB_FIRST_SEC = 2;
export const SCRUB_MAX_SEC = 30;
/** Presses closer together than this double the step. */
export const SCRUB_RUSH_MS = 250;
/** After a rest this long it starts small again. */
export const SCRUB_RESET_MS = 600;
/** How far a finger travels before it drags the seek bar. */
export const PAN_LATCH_PX = 12;

/** The last paused step and its time. */
interface ScrubPace {
  at: number;
  sec: number;
}

export const SCRUB_START: ScrubPace = { at: 0, sec: SCRUB_FIRST_SEC };

function pausedStep({ at, sec }: ScrubPace, now: number): number {
  const gap = now - at;
  if (gap >= SCRUB_RESET_MS) return SCRUB_FIRST_SEC;
  return gap < SCRUB_RUSH_MS ? Math.min(2 * sec, SCRUB_MAX_SEC) : sec;
}

/** How far one press goes: the viewer's step while playing, else small steps that grow with quick presses. */
export function scrubStep(
  pace: ScrubPace,
  playing: boolean,
  stepSec: number,
  now: number,
): { sec: number; pace: ScrubPace } {
  if (playing) return { sec: stepSec, pace };
  const sec = pausedStep(pace, now);
  return { sec, pace: { at: now, sec } };
}

/** A drag over the touch surface of a remote control. */
interface PanLatch {
  on: boolean;
  /** The second and the travel at which it began to drag. */
  anchor: number;
  offset: number;
}

export const PAN_IDLE: PanLatch = { on: false, anchor: 0, offset: 0 };

export interface PanBody {
  state?: string;
  x?: number;
  y?: number;
}

/** Drags a preview; a finger that crosses the whole screen crosses the whole duration. */
export function panScrub(
  latch: PanLatch,
  { state, x = 0, y = 0 }: PanBody,
  span: { fromSec: number; screenWidth: number; spanSec: number; reachSec: number },
): { hold: PanLatch; sec: number | null } {
  if (state === 'Ended') return { hold: PAN_IDLE, sec: null };
  let hold = state === 'Began' ? PAN_IDLE : latch;
  if (!hold.on) {
    const travel = Math.abs(x);
    if (travel < PAN_LATCH_PX || travel <= Math.abs(y)) return { hold, sec: null };
    hold = { on: true, anchor: span.fromSec, offset: x };
  }
  if (!(span.spanSec > 0 && span.screenWidth > 0)) return { hold, sec: null };
  const sec = hold.anchor + ((x - hold.offset) / span.screenWidth) * span.spanSec;
  return { hold, sec: Math.max(0, Math.min(sec, span.reachSec)) };
}

import type { NodClock } from '../engine/visit';
import { isNotice } from './remote-keys';

export const NOD_WINDOW_MS = 2 * 3_600_000;
export const NOD_POLL_MS = 30_000;

/** The viewer did something. The clock never goes back. */
export function noteNod(clock: NodClock, now: number): void {
  clock.lastInput = Math.max(clock.lastInput, now);
}

export const nodDue = (clock: NodClock, now: number): boolean => now - clock.lastInput >= NOD_WINDOW_MS;

export const nodKeyCounts = (eventType: string | null | undefined): boolean => !isNotice(eventType);

export { DONE_SHARE, runtimeToSeconds } from '@/features/hub';

import { DONE_SHARE } from '@/features/hub';

/** A position must lie above it to be offered for resuming. */
export const RESUME_MIN_SECONDS = 30;
/** Saved for a title marked watched whose duration is missing: six hours. */
export const WATCHED_SENTINEL_SECONDS = 21_600;
/** With less than this left, no time left is shown. */
export const TIME_LEFT_MIN_SECONDS = 60;

export interface TimeLeft {
  hours: number;
  minutes: number;
}

interface Mark {
  seconds: number;
  watched: boolean;
  seemsWatched: boolean;
}

export function chapterKey(arc: number, number: number): string {
  return `${arc}:${number}`;
}

export function shareOf(position: number, duration: number | null): number | null {
  if (duration === null || !(duration > 0)) return null;
  return Math.min(1, Math.max(0, position / duration));
}

export function isShareDone(position: number, duration: number | null): boolean {
  return (shareOf(position, duration) ?? 0) >= DONE_SHARE;
}

export function isMarkDone(mark: Mark | null | undefined, duration: number | null): boolean {
  return !!mark && (mark.watched || mark.seemsWatched || isShareDone(mark.seconds, duration));
}

/** Watched to the end, yet the service doesn't know it. */
export function needsFlagSync(mark: Mark | null | undefined, duration: number | null): boolean {
  return !!mark && !mark.watched && isShareDone(mark.seconds, duration);
}

export function fullSeconds(duration: number | null): number {
  return duration !== null && duration > 0 ? duration : WATCHED_SENTINEL_SECONDS;
}

export function timeLeftOf(seconds: number | null): TimeLeft | null {
  if (seconds === null || !Number.isFinite(seconds) || seconds < TIME_LEFT_MIN_SECONDS) return null;
  const minutes = Math.round(seconds / 60);
  return { hours: Math.floor(minutes / 60), minutes: minutes % 60 };
}

const MINUTE_MS = 60_000;

/**
 * A date whose UTC fields read as the wall clock of a zone so many minutes east of GMT, else of the device's own: one way
 * of reading serves both.
 */
export function wallClock(ms: number, zoneMinutes: number | null | undefined): Date {
  return new Date(ms + (zoneMinutes ?? -new Date(ms).getTimezoneOffset()) * MINUTE_MS);
}

/**
 * Whether something happened less than so many milliseconds ago. A moment in the future was noted before the clock was
 * set back, so it counts as long ago: else a list would stay fresh, or a key dead, until the clock has caught up.
 */
export function isRecent(at: number, spanMs: number, now = Date.now()): boolean {
  return now >= at && now - at < spanMs;
}

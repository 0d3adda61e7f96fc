/** One-shot timers; tests hand in their own. */
export interface TimerPair {
  set(callback: () => void, ms: number): unknown;
  clear(handle: unknown): void;
}

/** After a start with what the device keeps: by then the first screen has been drawn from it. */
export const FIRST_SCREEN_MS = 1000;

export const wallTimers: TimerPair = {
  set: (callback, ms) => setTimeout(callback, ms),
  clear: (handle) => clearTimeout(handle as ReturnType<typeof setTimeout>),
};

/** One-shot timers; tests hand in their own. */
export interface TimerPair {
  set(callback: () => void, ms: number): unknown;
  clear(handle: unknown): void;
}

export const wallTimers: TimerPair = {
  set: (callback, ms) => setTimeout(callback, ms),
  clear: (handle) => clearTimeout(handle as ReturnType<typeof setTimeout>),
};

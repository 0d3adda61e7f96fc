/** Which keys of a stepper do nothing. */
export function stepEnds(at: number, count: number, off = false): { lowerOff: boolean; raiseOff: boolean } {
  return { lowerOff: off || at <= 0, raiseOff: off || at >= count - 1 };
}

export function stepTo(at: number, delta: number, count: number): number {
  return Math.min(Math.max(at + delta, 0), count - 1);
}

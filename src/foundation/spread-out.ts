/** Up to half as long again: what went wrong for all devices at once must not bring them all back at once. */
export const spreadOut = (ms: number): number => ms * (1 + Math.random() / 2);

/** Offset from the top and opacity, both between 0 and 1. */
export type WashStop = readonly [offset: number, opacity: number];

/** Over the video on a phone: dark at both ends, nearly clear between them. */
export const PROJECTOR_WASH: readonly WashStop[] = [
  [0, 0.55],
  [0.4, 0.1],
  [1, 0.7],
];
/** Over the video on a television, darker towards the controls below. */
export const PROJECTOR_FADE: readonly WashStop[] = [
  [0, 0],
  [0.38, 0.62],
  [1, 0.9],
];

function unit(value: number): number {
  return Number.isFinite(value) ? Math.min(1, Math.max(0, value)) : 0;
}

/** Stops win over opacities, which are spread evenly from top to bottom. */
export function washStops(alphas: readonly number[] = [], stops: readonly WashStop[] = []): WashStop[] {
  if (stops.length > 0) {
    return stops.map(([offset, opacity]): WashStop => [unit(offset), unit(opacity)]).sort((a, b) => a[0] - b[0]);
  }
  const steps = Math.max(1, alphas.length - 1);
  return alphas.map((alpha, index) => [index / steps, unit(alpha)]);
}

export function washRamp(color: string, alphas?: readonly number[], stops?: readonly WashStop[]) {
  return washStops(alphas, stops).map(([offset, stopOpacity]) => ({ offset, stopColor: color, stopOpacity }));
}

import { localNumber } from '@/foundation';

export const PACE_RATES: readonly number[] = [0.5, 0.75, 1, 1.25, 1.5, 1.75, 2];
export const PACE_NORMAL = 1;

/** Carries over to the next playback. */
let kept = PACE_NORMAL;

export function rememberPace(rate: number): number {
  if (PACE_RATES.includes(rate)) kept = rate;
  return kept;
}

export const recallPace = (): number => kept;

export function forgetPace(): void {
  kept = PACE_NORMAL;
}

/** What is live can only play at its own speed. */
export function appliedPace(rate: number, vod: boolean): number {
  return vod && PACE_RATES.includes(rate) ? rate : PACE_NORMAL;
}

export const paceLabel = (rate: number): string => `${localNumber(Number(rate.toFixed(2)))}\u00D7`;

export function paceBadge(rate: number, vod: boolean): string | null {
  const applied = appliedPace(rate, vod);
  return applied === PACE_NORMAL ? null : paceLabel(applied);
}

import { type Crumb, getCrumbs, maskSensitive, maskText, PLAY_CRUMB } from '@/foundation';
import type { SnagLogWindow } from './snag.types';

const SNAG_LOGS = {
  playerMax: 100,
  playerBackMs: 120_000,
  playerLeadMs: 5000,
  screenMax: 50,
  screenBackMs: 120_000,
} as const;
const LINE_MAX = 2000;

/**
 * A mail address, or several joined by something like "%20". Matched from the first letter of a run only, or a long
 * run would be read again from each letter.
 */
const MAIL = /(?<![a-z\d._%+-])[a-z\d._%+-](?:[a-z\d._%+-]*@(?:[a-z\d-]+\.)+[a-z]{2,})+/gi;

/** What the system writes into a report names no person, no secret, and of an address only its host. */
export const maskLine = (text: string): string => maskSensitive(maskText(text.replace(MAIL, '***@***')));

/** From shortly before the playback began, or, when that isn't known, the last minutes. */
export function playerLogWindow(startedAt: number | null, at: number): SnagLogWindow {
  const since = startedAt !== null && startedAt > 0 ? startedAt - SNAG_LOGS.playerLeadMs : at - SNAG_LOGS.playerBackMs;
  return { since, max: SNAG_LOGS.playerMax };
}

export const screenLogWindow = (at: number): SnagLogWindow => ({
  since: at - SNAG_LOGS.screenBackMs,
  max: SNAG_LOGS.screenMax,
});

/** The newest steps of playbacks in this run. */
export function collectLogs({ since, max }: SnagLogWindow, trail: readonly Crumb[] = getCrumbs()): string[] {
  return trail
    .filter(({ t, tag }) => tag === PLAY_CRUMB && t >= since)
    .slice(-max)
    .map(({ t, tag, msg }) => maskLine(`${new Date(t).toISOString()} [${tag}] ${msg}`).slice(0, LINE_MAX));
}

import type { Airing } from './records.types';

/** What is on, else what began last. */
export function liveAiring(sorted: readonly Airing[], nowMs: number): Airing | null {
  const begun = sorted.filter(({ startsAt }) => startsAt !== null && startsAt <= nowMs);
  return begun.find(({ endsAt }) => endsAt !== null && endsAt > nowMs) ?? begun.at(-1) ?? null;
}

/** The next start or end after a moment. */
export function nextBoundary(airings: readonly Airing[], nowMs: number): number | null {
  let next: number | null = null;
  for (const { startsAt, endsAt } of airings)
    for (const time of [startsAt, endsAt])
      if (time !== null && time > nowMs && (next === null || time < next)) next = time;
  return next;
}

/** The share of an airing that is over, 0 to 1; null without both times. */
export function airingProgress(airing: Airing | null | undefined, nowMs: number): number | null {
  const { startsAt = null, endsAt = null } = airing ?? {};
  if (startsAt === null || endsAt === null || endsAt <= startsAt) return null;
  return Math.min(1, Math.max(0, (nowMs - startsAt) / (endsAt - startsAt)));
}

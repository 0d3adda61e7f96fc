import type { Airing } from './records.types';

/** Tells the airings of one station apart. Two of a title may begin together and end at other times. */
export const airingKey = ({ startsAt, endsAt, title }: Airing): string => `${startsAt}:${endsAt}:${title}`;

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

/** What is on and what follows it; before the first start the first airing follows. */
export function nowAndNext(airings: readonly Airing[], nowMs: number) {
  const now = liveAiring(airings, nowMs);
  const next = airings[now ? airings.indexOf(now) + 1 : 0] ?? null;
  return { now, next, progress: airingProgress(now, nowMs) };
}

/** Airings that a station's list shows of what is to come. */
export const UP_NEXT_STEP = 12;

/** A station's day from the present on. What has begun and has no known end is in neither. */
export function stationDay(airings: readonly Airing[], nowMs: number) {
  const timed = airings.filter(({ startsAt }) => startsAt !== null);
  const isAhead = ({ startsAt }: Airing) => startsAt !== null && startsAt > nowMs;
  return {
    onNow: timed.find((airing) => !isAhead(airing) && airing.endsAt !== null && airing.endsAt > nowMs) ?? null,
    upNext: timed.filter(isAhead),
  };
}

/** What is on and what is to come on several stations, by its start. */
export function upcomingAcross<Listed extends { airings: readonly Airing[] }>(
  stations: readonly Listed[],
  nowMs: number,
): { station: Listed; airing: Airing; startsAt: number }[] {
  const upcoming = stations.flatMap((station) =>
    station.airings.flatMap((airing) => {
      const { startsAt, endsAt } = airing;
      return startsAt !== null && (endsAt ?? startsAt) >= nowMs ? [{ station, airing, startsAt }] : [];
    }),
  );
  return upcoming.sort((one, other) => one.startsAt - other.startsAt);
}

import type { ShowingAiring, ShowingId, StationShowing } from '@/player/engine/showing.types';
import type { Airing, Station } from '../records.types';

/** The service is asked for this many stations at most. */
export const DIAL_MAX_IDS = 120;

/** The stations that the viewer can zap through; none stands for all there are. */
export function dialIds(current: string, ids: readonly ShowingId[] = []): string[] {
  const listed = [...new Set(ids.map(String))].filter(Boolean);
  if (listed.length === 0) return [];
  if (!listed.includes(current)) listed.unshift(current);
  const start = Math.min(listed.indexOf(current) - DIAL_MAX_IDS / 2, listed.length - DIAL_MAX_IDS);
  return listed.slice(Math.max(0, start)).slice(0, DIAL_MAX_IDS);
}

export function orderByIds(stations: readonly Station[], ids: readonly string[]): Station[] {
  const byId = new Map(stations.map((station) => [station.id, station]));
  return ids.flatMap((id) => byId.get(id) ?? []);
}

/** The playing station always has a row. */
export function dialRows(stations: readonly Station[], own: Station): Station[] {
  return stations.some(({ id }) => id === own.id) ? [...stations] : [own, ...stations];
}

export function airingsOfShowing(airings: readonly ShowingAiring[] = []): Airing[] {
  return airings.map(({ title, startMs, endMs, rerunId }) => ({
    title,
    about: null,
    still: null,
    startsAt: startMs,
    endsAt: endMs,
    rerunId: typeof rerunId === 'number' ? rerunId : null,
  }));
}

/** The playing station as far as its playback knows it. */
export function dialStationOf({ stationId, title, airings }: StationShowing): Station {
  return {
    id: `${stationId}`,
    name: title,
    logo: null,
    pinned: false,
    onNow: null,
    airings: airingsOfShowing(airings),
  };
}

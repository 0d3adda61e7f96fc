import { type Sport, sports } from './fixtures.ts';
import { hasLogo, oddGuide } from './odd-stations.ts';
import { Seeded } from './seeded.ts';
import { GROUPS, SPORT_ON, type StationGroup } from './station-groups.ts';

export interface Station {
  id: string;
  name: string;
  categories: number[];
  /** What it shows all day. */
  sport: Sport | null;
  /** Some channels send no programme guide. */
  hasGuide: boolean;
  /** Some can't be watched later. */
  hasArchive: boolean;
  hasLogo: boolean;
  hue: number;
}

export interface Programme {
  station: Station;
  title: string;
  about: string;
  /** Epoch milliseconds. */
  start: number;
  stop: number;
  /** Tells station and start; null where nothing is kept. */
  archiveId: number | null;
}

export interface StationCategory {
  id: number;
  name: string;
  parts: { id: number; name: string }[];
  ids: string[];
}

export const stations: Station[] = GROUPS.flatMap((group, row) =>
  group.stations.map((name, place) => {
    const number = 101 + GROUPS.slice(0, row).reduce((sum, { stations: before }) => sum + before.length, 0) + place;
    return {
      id: String(number),
      name,
      categories: group.parts.length > 0 ? [group.id, group.id * 10 + (place % 2)] : [group.id],
      sport: sports.find((sport) => sport.name === SPORT_ON[name]) ?? null,
      hasGuide: place % 25 !== 3,
      hasArchive: place % 3 !== 2,
      hasLogo: hasLogo(name),
      hue: new Seeded(name).whole(0, 359),
    };
  }),
);

export const stationById = new Map(stations.map((station) => [station.id, station]));

const inCategory = (id: number) =>
  stations.filter(({ categories }) => categories.includes(id)).map((station) => station.id);

export const stationCategories: StationCategory[] = [
  { id: 200, name: 'Full line-up', parts: [], ids: stations.map(({ id }) => id) },
  ...GROUPS.map(({ id, name, parts }) => ({
    id,
    name,
    parts: parts.map((part, place) => ({ id: id * 10 + place, name: part })),
    ids: inCategory(id),
  })),
  // A part of "Sport" that is listed for itself too.
  { id: 2040, name: 'Football', parts: [], ids: inCategory(2040) },
];

const DAY = 86_400_000;
const MINUTE = 60_000;
const LENGTHS = [15, 30, 30, 45, 60, 60, 90, 120];
const ARCHIVE_STEP = 100_000_000;

function programmesOfDay(station: Station, day: number): Programme[] {
  const group = GROUPS.find(({ id }) => station.categories.includes(id)) as StationGroup;
  const random = new Seeded(`guide ${station.id} ${day}`);
  const programmes: Programme[] = [];
  const end = (day + 1) * DAY;
  for (let start = day * DAY; start < end; ) {
    const stop = Math.min(end, start + random.pick(LENGTHS) * MINUTE);
    const last = programmes.at(-1)?.title;
    const title = random.pick(group.shows.filter((show) => show !== last));
    programmes.push({
      station,
      title,
      about: `${title} on ${station.name}. ${random.pick(['With guests in the studio.', 'A new edition.', 'First shown this week.', 'Repeated by request.'])}`,
      start,
      stop,
      archiveId: station.hasArchive ? Number(station.id) * ARCHIVE_STEP + start / MINUTE : null,
    });
    start = stop;
  }
  return oddGuide(station, programmes);
}

/** The guide between two moments, worked out anew each time, so it never ends. */
export function guide(station: Station, from: number, to: number): Programme[] {
  if (!station.hasGuide) return [];
  const programmes: Programme[] = [];
  for (let day = Math.floor(from / DAY); day * DAY < to; day++) programmes.push(...programmesOfDay(station, day));
  return programmes.filter(({ start, stop }) => stop > from && start < to);
}

export function programmeByArchiveId(id: number): Programme | null {
  const station = stationById.get(String(Math.floor(id / ARCHIVE_STEP)));
  const start = (id % ARCHIVE_STEP) * MINUTE;
  return (station && guide(station, start, start + 1).find((one) => one.archiveId === id)) ?? null;
}

/** What a channel shows at a moment, with the name of the channel's group. */
export function programmeAt(stationId: string, at: number): (Programme & { group: string }) | null {
  const station = stationById.get(stationId);
  const found = station && Number.isFinite(at) ? guide(station, at, at + 1)[0] : undefined;
  if (!station || !found) return null;
  return { ...found, group: GROUPS.find(({ id }) => station.categories.includes(id))?.name ?? '' };
}

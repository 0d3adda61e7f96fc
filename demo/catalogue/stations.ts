import { Seeded } from './seeded.ts';

export interface Station {
  id: string;
  name: string;
  categories: number[];
  /** Some channels send no programme guide. */
  hasGuide: boolean;
  /** Some can't be watched later. */
  hasArchive: boolean;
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

interface StationGroup {
  id: number;
  name: string;
  parts: string[];
  stations: string[];
  shows: string[];
}

const GROUPS: StationGroup[] = [
  {
    id: 201,
    name: 'News',
    parts: ['World', 'Business'],
    stations: ['Meridian News', 'Harbour 24', 'Ledger Business', 'Weatherglass', 'Parliament Square', 'Europa Report'],
    shows: [
      'Morning Briefing',
      'The Hour',
      'Markets at Noon',
      'World in Focus',
      'The Weather Room',
      'Evening Edition',
      'Late Desk',
      'Correspondents',
    ],
  },
  {
    id: 202,
    name: 'Entertainment',
    parts: ['Series', 'Shows'],
    stations: ['Studio Nord', 'Kite', 'Channel Aurora', 'Parlour', 'Encore Two', 'The Attic'],
    shows: [
      'Breakfast Sofa',
      'Quiz Street',
      'The Antique Van',
      'Kitchen Duel',
      'House Swap',
      'Talk of the Town',
      'Late with Lindqvist',
      'Dance Hall',
    ],
  },
  {
    id: 203,
    name: 'Cinema',
    parts: ['Classics', 'Premieres'],
    stations: ['Silverscreen', 'Matinée', 'Midnight Reel', 'Cinema Deluxe', 'Black & White'],
    shows: [
      'Feature: The Long Harbour',
      'Feature: Nine Doors',
      'Short Films',
      'Behind the Camera',
      'Feature: Winter Engine',
      'Feature: The Glass Orchard',
    ],
  },
  {
    id: 204,
    name: 'Sport',
    parts: ['Football', 'Motor'],
    stations: ['Arena One', 'Arena Two', 'Fairway', 'Pit Lane', 'Centre Court', 'Summit Sport'],
    shows: [
      'Match Day Live',
      'Highlights',
      'The Training Ground',
      'Legends',
      'Grand Prix Weekend',
      'Studio Sport',
      'Extra Time',
    ],
  },
  {
    id: 205,
    name: 'Kids',
    parts: ['Cartoons', 'Learning'],
    stations: ['Button TV', 'Marmalade', 'Tick-Tock', 'Little Comet'],
    shows: [
      'Hedgehog Hour',
      'Letters on Parade',
      'Robot Workshop',
      'Story Blanket',
      'The Snail Express',
      'Sing with Sparrows',
    ],
  },
  {
    id: 206,
    name: 'Documentary',
    parts: ['Nature', 'History'],
    stations: ['Wild Atlas', 'Deep Blue', 'Chronicle', 'Engine Room', 'Night Sky'],
    shows: [
      'Life on the Reef',
      'Great Bridges',
      'The Salt Road',
      'Animal Architects',
      'Lost Workshops',
      'Beyond the Ice',
      'Machines That Changed Us',
    ],
  },
  {
    id: 207,
    name: 'Music',
    parts: ['Pop', 'Classical'],
    stations: ['Vinyl', 'Nocturne', 'Backbeat', 'Club Orbit'],
    shows: ['Top Forty', 'Live from the Ferry House', 'Chamber Hour', 'Slow Grooves', 'New Voices', 'Soundcheck'],
  },
];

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
      categories: [group.id, group.id * 10 + (place % 2)],
      hasGuide: place !== 3,
      hasArchive: place % 3 !== 2,
      hue: new Seeded(name).whole(0, 359),
    };
  }),
);

export const stationById = new Map(stations.map((station) => [station.id, station]));

export const stationCategories: StationCategory[] = [
  { id: 200, name: 'All channels', parts: [], ids: stations.map(({ id }) => id) },
  ...GROUPS.map(({ id, name, parts }) => ({
    id,
    name,
    parts: parts.map((part, place) => ({ id: id * 10 + place, name: part })),
    ids: stations.filter(({ categories }) => categories.includes(id)).map((station) => station.id),
  })),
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
  return programmes;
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

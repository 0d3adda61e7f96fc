import type { Sport } from '../catalogue/fixtures.ts';
import { programmeAt, type Station } from '../catalogue/stations.ts';
import type { Reel, Saga } from '../catalogue/titles.ts';
import { chapterLook, programmeLook, settingOf, titleLook } from '../pictures/artwork.ts';

/** Where films play. */
const SCENERY = ['hills', 'sea', 'city'] as const;
/** Where matches are played, before a crowd. */
const GROUNDS = ['pitch', 'court', 'table', 'rink', 'hall'] as const;
/** What the cameras of a house see; each has a second world for the night. */
const VIEWS = ['door', 'drive', 'garden', 'kitchen', 'nursery', 'stairs', 'workbench'] as const;
type View = (typeof VIEWS)[number];

/** What a stream can show. The files of each are made by `media/make.mjs`. */
export type World = (typeof SCENERY)[number] | (typeof GROUNDS)[number] | View | `${View}-night`;

/** Sports that aren't listed are played on the pitch. */
const SPORTS: Record<string, World> = {
  Tennis: 'court',
  Badminton: 'court',
  'Table tennis': 'court',
  Squash: 'court',
  Volleyball: 'court',
  Snooker: 'table',
  Darts: 'table',
  'Ice hockey': 'rink',
  Curling: 'rink',
  'Figure skating': 'rink',
  Basketball: 'hall',
  Handball: 'hall',
  'Motor racing': 'city',
  Rowing: 'sea',
  Sailing: 'sea',
  Surfing: 'sea',
  Swimming: 'sea',
  Triathlon: 'sea',
  Golf: 'hills',
  Cycling: 'hills',
  'Alpine skiing': 'hills',
  Biathlon: 'hills',
  Climbing: 'hills',
};

export const hasCrowd = (world: World) => GROUNDS.some((ground) => ground === world);

export const worldOfSport = ({ name }: Sport): World => SPORTS[name] ?? 'pitch';

/** The trials stay in the hills, which are at hand as a whole file too. */
export const worldOfFilm = (reel: Reel): World => (reel.trial ? 'hills' : settingOf(titleLook(reel)));

export const worldOfChapter = (saga: Saga, id: string): World => settingOf(chapterLook(saga, id));

/** A trailer begins where its title plays, and is elsewhere with each piece. */
export function worldOfTrailer(title: Reel | Saga, place: number): World {
  const first = SCENERY.indexOf(settingOf(titleLook(title)));
  return SCENERY[(first + place) % SCENERY.length] as World;
}

export function worldOnAir(station: Station, at: number): World {
  if (station.sport) return worldOfSport(station.sport);
  const programme = programmeAt(station.id, at);
  return programme ? settingOf(programmeLook(programme)) : 'hills';
}

/** All other cameras look into the garden. */
const CAMERAS = new Map<string, View>([
  ...VIEWS.map((view) => [view, view] as const),
  ['porch', 'door'],
  ['gate', 'drive'],
]);

export function worldOfCamera(camera: string, at: number): World {
  const view = CAMERAS.get(camera) ?? 'garden';
  const hour = new Date(at).getHours();
  return hour < 7 || hour >= 20 ? `${view}-night` : view;
}

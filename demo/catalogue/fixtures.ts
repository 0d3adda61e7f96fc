import { Seeded } from './seeded.ts';

export interface Sport {
  id: number;
  name: string;
  teams: string[];
  /** Running time of one match. */
  minutes: number;
  /** Points that one side makes in a match, at most. */
  points: number;
}

export const sports: Sport[] = [
  {
    id: 1,
    name: 'Football',
    minutes: 115,
    points: 4,
    teams: [
      'Port Calder',
      'Ashby Rovers',
      'Real Lisora',
      'Corrin Bay',
      'Athletic Zahira',
      'Velmora City',
      'Northlight',
      'Union Marsh End',
    ],
  },
  {
    id: 2,
    name: 'Basketball',
    minutes: 130,
    points: 108,
    teams: ['Harbour Herons', 'Karsk Comets', 'Meridian Six', 'Aurel Bears', 'Dock Road', 'Neon Foxes'],
  },
  {
    id: 3,
    name: 'Ice hockey',
    minutes: 150,
    points: 6,
    teams: ['Glacier Kings', 'Polar Lynx', 'Ferry House', 'Titan Low', 'Icebreakers', 'Winter Wolves'],
  },
  {
    id: 4,
    name: 'Tennis',
    minutes: 140,
    points: 3,
    teams: ['I. Ferrante', 'M. Lindqvist', 'Y. Tanaka', 'D. Serrano', 'S. Okonjo', 'P. Moreau'],
  },
  { id: 5, name: 'Motor racing', minutes: 120, points: 0, teams: [] },
  {
    id: 6,
    name: 'Rugby',
    minutes: 110,
    points: 38,
    teams: ['Thornwick', 'Green Gorge', 'Cape Sorrow', 'Bellweather', 'Highland Oaks', 'Salt Sea'],
  },
];

const RACES = ['Grand Prix of Lisora', 'Night Race of Port Calder', 'Coast Rally', 'Meridian 500', 'Mountain Sprint'];

export interface Fixture {
  id: number;
  sport: Sport;
  name: string;
  teams: [string, string] | null;
  /** Epoch milliseconds. */
  start: number;
  stop: number;
}

const MINUTE = 60_000;
/** A sport's matches start this far apart, so there is always one on air. */
const EVERY = 90 * MINUTE;
const ID_STEP = 10_000_000;

function fixtureAt(sport: Sport, slot: number): Fixture {
  const random = new Seeded(`fixture ${sport.id} ${slot}`);
  const [home, away] = random.some(sport.teams, 2);
  const start = slot * EVERY + sport.id * 10 * MINUTE;
  const teams: Fixture['teams'] = home && away ? [home, away] : null;
  return {
    id: sport.id * ID_STEP + slot,
    sport,
    name: teams ? teams.join(' – ') : random.pick(RACES),
    teams,
    start,
    stop: start + sport.minutes * MINUTE,
  };
}

/** The matches of a sport that touch the time between two moments, in their order. */
export function fixturesBetween(sport: Sport, from: number, to: number): Fixture[] {
  const fixtures: Fixture[] = [];
  for (let slot = Math.floor(from / EVERY) - 3; slot * EVERY < to; slot++) {
    const fixture = fixtureAt(sport, slot);
    if (fixture.stop > from && fixture.start < to) fixtures.push(fixture);
  }
  return fixtures;
}

export function fixtureById(id: number): Fixture | null {
  const sport = sports.find((one) => one.id === Math.floor(id / ID_STEP));
  return sport ? fixtureAt(sport, id % ID_STEP) : null;
}

/** The score grows while the match is on. */
export function scoreAt(fixture: Fixture, at: number): [number, number] {
  const random = new Seeded(`score ${fixture.id}`);
  const share = Math.max(0, Math.min(1, (at - fixture.start) / (fixture.stop - fixture.start)));
  const side = () => Math.floor(random.between(0.4, 1) * (fixture.sport.points + 0.9) * share);
  return [side(), side()];
}

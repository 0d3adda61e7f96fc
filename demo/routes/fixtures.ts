import { type Fixture, fixtureById, fixturesBetween, type Sport, scoreAt, sports } from '../catalogue/fixtures.ts';
import { DONE, type Exchange, isRecord, type MemberExchange, page, Refusal, wholeNumber } from '../exchange.ts';
import { picture } from '../hosts.ts';
import type { RouteTable } from '../router.ts';
import { historyRow, type Row } from '../rows.ts';
import { world } from '../world.ts';
import { isWatched, memory, now } from './reels.ts';

const HOUR = 3_600_000;

const sportCategory = (sport: Sport) => ({
  id: sport.id,
  index: sports.indexOf(sport),
  name: sport.name,
  logo_url: picture(`sport/${sport.id}.svg`),
  banner_url: picture(`sport-banner/${sport.id}.svg`),
});

/** A match that is over and can be watched again. */
export function fixtureRow(fixture: Fixture, exchange: MemberExchange): Row {
  const { pins, fixtures } = memory(exchange);
  return {
    id: fixture.id,
    title: fixture.name,
    duration: fixture.sport.minutes,
    played_at: new Date(fixture.start).toISOString(),
    sport_category: sportCategory(fixture.sport),
    in_my_list: pins.fixture.has(String(fixture.id)),
    history: historyRow(fixtures.get(String(fixture.id))),
  };
}

function scores(fixture: Fixture): Row {
  const [home, away] = scoreAt(fixture, Date.now());
  return {
    id: fixture.id,
    home_score: home,
    away_score: away,
    is_over: fixture.stop < Date.now(),
    score_public: fixture.stop < Date.now(),
  };
}

/** A match on air or coming up. Two feeds show it; the second one now and then has no server yet. */
function liveRow(fixture: Fixture): Row {
  const [home, away] = fixture.teams ?? [];
  const badge = (name: string | undefined) => name && picture(`team/${encodeURIComponent(name)}.svg`);
  return {
    ...scores(fixture),
    match_name: fixture.name,
    venue_name: `${home ?? 'Meridian'} Arena`,
    venue_image: picture(`venue/${fixture.sport.id}.svg`),
    ...(home && away && { home_name: home, away_name: away, home_logo: badge(home), away_logo: badge(away) }),
    starts_at: fixture.start / 1000,
    group_id: fixture.sport.id,
    group_name: fixture.sport.name,
    group_logo: picture(`sport/${fixture.sport.id}.svg`),
    feed_list: [
      { feed_id: fixture.id * 10 + 1, name: 'Main feed', sourceServerName: 'north' },
      { feed_id: fixture.id * 10 + 2, name: 'Stadium sound', ...(fixture.id % 5 && { sourceServerName: 'south' }) },
    ],
  };
}

function liveFixtures(sport: Sport, status: string | null): Fixture[] {
  const at = Date.now();
  if (status === 'on-air') return fixturesBetween(sport, at, at + 1);
  const soon = fixturesBetween(sport, at, at + 30 * HOUR);
  return status === 'upcoming' ? soon.filter(({ start }) => start > at) : soon;
}

/** Replays of the last two weeks, newest first. */
export function replays(sport: Sport): Fixture[] {
  const at = Date.now();
  return fixturesBetween(sport, at - 14 * 24 * HOUR, at)
    .filter(({ stop }) => stop < at)
    .reverse();
}

function sportOf(id: string | undefined): Sport {
  const sport = sports.find((one) => String(one.id) === id);
  if (!sport) throw new Refusal(404, 'No such sport');
  return sport;
}

function fixtureOf(id: string | undefined): Fixture {
  const fixture = fixtureById(wholeNumber(id, 'match'));
  if (!fixture) throw new Refusal(404, 'No such match');
  return fixture;
}

function saveMark(exchange: MemberExchange, seconds: number) {
  const fixture = fixtureOf(exchange.parts.id);
  const watched = isWatched(seconds, fixture.sport.minutes);
  memory(exchange).fixtures.set(String(fixture.id), { seconds, watched, at: now() });
  return DONE;
}

const allLive = () => {
  const at = Date.now();
  return sports.flatMap((sport) => fixturesBetween(sport, at, at + 8 * HOUR)).sort((a, b) => a.start - b.start);
};

export const fixtureRoutes: RouteTable<MemberExchange> = {
  'GET matches/sports': () => ({ data: sports.map(sportCategory) }),
  'GET matches/in-sport/:sport/:offset/:limit': (exchange) => ({
    data: page(replays(sportOf(exchange.parts.sport)), exchange).map((fixture) => fixtureRow(fixture, exchange)),
  }),
  'GET matches/by-id/:id': (exchange) => ({ data: [fixtureRow(fixtureOf(exchange.parts.id), exchange)] }),

  'GET history/matches/mark/:id': (exchange) => {
    const mark = memory(exchange).fixtures.get(exchange.parts.id ?? '');
    return { data: mark ? { seconds: mark.seconds, watched: mark.watched } : null };
  },
  'PUT history/matches/position/:id/:seconds': (exchange) =>
    saveMark(exchange, wholeNumber(exchange.parts.seconds, 'position')),
  'PUT history/live-matches/position/:id': (exchange) => {
    const seconds = isRecord(exchange.body) ? exchange.body.seconds : null;
    if (typeof seconds !== 'number' || seconds < 0) throw new Refusal(400, 'The position is missing');
    return saveMark(exchange, Math.floor(seconds));
  },

  'GET live-matches/sports': (exchange) => ({
    data: page(sports, exchange).map((sport) => ({
      id: sport.id,
      index: sports.indexOf(sport),
      name: sport.name,
      active: true,
      logo: picture(`sport/${sport.id}.svg`),
      events: liveFixtures(sport, exchange.query.get('status')).slice(0, 15).map(liveRow),
    })),
  }),
  'GET live-matches/in-sport/:sport': (exchange) => ({
    data: page(liveFixtures(sportOf(exchange.parts.sport), null), exchange).map(liveRow),
  }),
  'GET live-matches/spotlight/:offset/:limit': (exchange) => ({ data: page(allLive(), exchange).map(liveRow) }),
  'GET live-matches/search/:words/:limit': (exchange) => {
    const words = (exchange.parts.words ?? '').toLowerCase();
    const found = allLive().filter(({ name, sport }) => `${name} ${sport.name}`.toLowerCase().includes(words));
    return { data: page(found, exchange).map(liveRow) };
  },
};

/** The score ticker, on its own host and with its own token. */
export const tickerRoutes: RouteTable<Exchange> = {
  'GET live-matches/recent-changes': ({ header }) => {
    if (!world.accounts.mayReadTicker(header('authorization'))) throw new Refusal(401, 'Please sign in again');
    return { data: { infos: sports.flatMap((sport) => liveFixtures(sport, 'on-air')).map(scores) } };
  },
};

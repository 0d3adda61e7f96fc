import { expect, test } from 'vitest';
import type { StationShowing } from '../engine/showing.types';
import { airingRerun, edgePill, fromTopAiring, replayEdge } from './live-edge';

const HOUR = 3_600_000;
const NEWS = { title: 'News', startMs: 20 * HOUR, endMs: 21 * HOUR, rerunId: 7 };
const WEATHER = { title: ' ', startMs: 21 * HOUR, endMs: 22 * HOUR };
const STATION: StationShowing = { kind: 'station', stationId: 1, title: 'One', airings: [NEWS, WEATHER] };

test('the programme on air can be replayed when the service keeps it', () => {
  expect(fromTopAiring(STATION, 20.5 * HOUR)).toBe(NEWS);
  expect([20.5, 21, 23].map((hour) => edgePill(STATION, hour * HOUR))).toEqual(['top', null, null]);
  const rerun = airingRerun(STATION, NEWS);
  expect(rerun).toMatchObject({ title: 'News', subtitle: 'One', backTo: STATION });
  expect(rerun && edgePill(rerun, 0)).toBe('live');
  expect(rerun && edgePill({ ...rerun, backTo: undefined }, 0)).toBe(null);
  expect(airingRerun(STATION, WEATHER)).toBe(null);
  expect(airingRerun(STATION, { ...WEATHER, rerunId: 8 })?.title).toBe('One');
});

test('a replay reaches as far as the programme was aired, until it is over', () => {
  const edges = [19.9, 20, 20.5, 21].map((hour) => replayEdge(NEWS, hour * HOUR));
  const span = { spanSec: 3600 };
  expect(edges).toEqual([
    { ...span, edgeSec: 0, share: 0 },
    { ...span, edgeSec: 0, share: 0 },
    { ...span, edgeSec: 1800, share: 0.5 },
    null,
  ]);
});

import { beforeEach, expect, test } from 'vitest';
import { installDevice } from '@/device';
import { fakeDevice } from '@/device/fake-device';
import { createQueryAgent } from '@/state';
import { deliverPlaces, keepPlaces } from './late-places';
import { titleService } from './service.fixture';

const ann = () => 'ann';

beforeEach(() => installDevice(fakeDevice()));

const film = (seconds: number) => [{ imdbId: 'r1', history: { data: { seconds } } }];
const series = (seconds: number) => [{ imdbId: 's1', history: { data: { a: { season: 2, episode: 5, seconds } } } }];

test.each([
  ['as the viewer left it', 600, ['PUT reelPosition/r1/4100', 'PUT chapterPosition/s1/2/5/900/0']],
  ['further on by another device', 5000, []],
])('places that the service did not take arrive later when it holds the title %s', async (_, held, sent) => {
  const { agent, answers, calls } = titleService({ PUT: 500 });
  const cache = createQueryAgent();
  const { save } = keepPlaces(agent, { holder: 'ann', viewer: 1 }, 600);
  const place = { id: 'r1', chapter: null, finished: false };
  await expect(save({ ...place, seconds: 4000 })).rejects.toThrow();
  await expect(save({ ...place, seconds: 4100 })).rejects.toThrow();
  await expect(save({ ...place, id: 's1', chapter: { arc: 2, chapter: 5 }, seconds: 900 })).rejects.toThrow();

  Object.assign(answers, { PUT: 200, 'GET reelsByIds': film(held), 'GET sagasByIds': series(held) });
  const before = calls().length;
  await deliverPlaces(agent, cache, () => 'bob');
  expect(calls()).toHaveLength(before);
  await deliverPlaces(agent, cache, ann);
  await deliverPlaces(agent, cache, ann);
  expect(
    calls()
      .slice(before)
      .filter((call) => call.startsWith('PUT')),
  ).toEqual(sent);
});

test('a place that is told again as a paused film is left changes nothing that another device has told since', async () => {
  const { agent, answers, calls } = titleService({ PUT: 200 });
  const { save, further } = keepPlaces(agent, { holder: 'ann', viewer: 1 }, 600);
  const place = { id: 'r1', chapter: null, finished: false };
  await save({ ...place, seconds: 900 });
  answers['GET reelsByIds'] = film(900);
  expect(await further('r1', null)).toBeNull();
  answers['GET reelsByIds'] = film(4000);
  expect(await further('r1', null)).toBe(4000);
  for (const seconds of [901, 4001, 4003, 4100, 4000]) await save({ ...place, seconds });
  const sent = [900, 4100, 4000].map((seconds) => `PUT reelPosition/r1/${seconds}`);
  expect(calls().filter((call) => call.startsWith('PUT'))).toEqual(sent);
});

test('a place that fails again waits without holding up another, and none is sent once its owner has signed out', async () => {
  const { agent, answers, calls } = titleService({ PUT: 500 });
  const cache = createQueryAgent();
  const { save } = keepPlaces(agent, { holder: 'ann', viewer: 1 }, 600);
  for (const id of ['r1', 'gone', 'r2', 'r3']) {
    await expect(save({ id, chapter: null, seconds: 900, finished: false })).rejects.toThrow();
  }
  let signedIn = 'ann';
  const third = () => {
    signedIn = 'bob';
    return film(600);
  };
  Object.assign(answers, {
    PUT: 200,
    'GET reelsByIds/r1': 500,
    'GET reelsByIds/gone': 404,
    'GET reelsByIds/r3': third,
  });
  answers['GET reelsByIds'] = film(600);
  const before = calls().length;
  await deliverPlaces(agent, cache, () => signedIn);
  const sent = ['GET reelsByIds/r1', 'GET reelsByIds/gone', 'GET reelsByIds/r2', 'PUT reelPosition/r2/900'];
  expect(calls().slice(before)).toEqual([...sent, 'GET reelsByIds/r3']);

  answers['GET reelsByIds/r3'] = answers['GET reelsByIds/r1'] = film(600);
  await deliverPlaces(agent, cache, ann);
  const late = ['r1', 'r3'].flatMap((id) => [`GET reelsByIds/${id}`, `PUT reelPosition/${id}/900`]);
  expect(calls().slice(before + 5)).toEqual(late);
});

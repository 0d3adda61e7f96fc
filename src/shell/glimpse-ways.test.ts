import { expect, test, vi } from 'vitest';
import type { Glimpse } from '@/features/glimpses/wire';
import { aReel, aSaga } from '@/features/reels/titles.rig';
import { glimpseWays } from './glimpse-ways';

const series = { id: 's1', kind: 'saga', title: 'A Series' } as Glimpse;

test('a trailer of a series leads to the chapter that is next, and to nothing once the viewer has left it', async () => {
  const push = vi.fn();
  const saga = vi.fn(async () => aSaga([[1800, 1800]], { '1:2': { seconds: 600 } }, '1:2'));
  const ways = glimpseWays({ push, titles: () => ({ reel: async () => null, saga, prefetch: () => {} }) });
  ways.onShown(series);
  ways.onWatch(series);
  ways.onWatch(series);
  await vi.waitFor(() => expect(push).toHaveBeenCalled());
  expect(saga).toHaveBeenCalledTimes(1);
  expect(push.mock.calls).toEqual([
    [{ name: 'projector', showing: expect.objectContaining({ arc: 1, chapter: 2, startAt: 600 }) }],
  ]);

  ways.onWatch(series);
  ways.onShown(null);
  await new Promise((done) => setTimeout(done, 0));
  expect(push).toHaveBeenCalledTimes(1);
});

test('a film that was begun goes on where the viewer left it, and plays also when nothing is known of it', async () => {
  const push = vi.fn();
  const film = { id: 'r1', kind: 'reel', title: 'A Film', backdropUrl: 'wide' } as Glimpse;
  const places: unknown[] = [];
  for (const known of [aReel(600, 5400), null]) {
    const ways = glimpseWays({
      push,
      titles: () => ({ reel: async () => known, saga: async () => null, prefetch: () => {} }),
    });
    ways.onShown(film);
    ways.onWatch(film);
    await vi.waitFor(() => expect(push).toHaveBeenCalledTimes(places.length + 1));
    places.push(push.mock.lastCall?.[0].showing);
  }
  const showing = { kind: 'reel', reelId: 'r1', title: 'A Film', backdropUrl: 'wide' };
  expect(places).toEqual([{ ...showing, startAt: 600 }, showing]);
});

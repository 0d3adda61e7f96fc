import { expect, test, vi } from 'vitest';
import { QueryClient, QueryObserver } from '@/state';
import { detailKey } from './detail-queries';
import { patchRating } from './patches';
import type { Rating } from './records.types';
import { beginTitleWrite } from './title-writes';
import { aReel } from './titles.rig';

const queryKey = detailKey('reel', 1, 'r1');

/** A film's page: the detail that it shows, and each of its fetches waiting for the service's answer. */
function filmPage(cache: QueryClient, known: boolean) {
  const answers: ((rating: Rating | null) => void)[] = [];
  if (known) cache.setQueryData(queryKey, aReel(null, null));
  const observer = new QueryObserver(cache, {
    queryKey,
    staleTime: Number.POSITIVE_INFINITY,
    queryFn: () => new Promise((resolve) => answers.push((rating) => resolve(aReel(null, null, { rating })))),
  });
  observer.subscribe(() => {});
  return { answers, rating: () => (observer.getCurrentResult().data as ReturnType<typeof aReel> | undefined)?.rating };
}

const rate = (cache: QueryClient, rating: Rating) =>
  beginTitleWrite(cache, 'reel', 'r1', () => patchRating(cache, 'reel', 1, 'r1', rating));

test('a first load that a write has stopped is made up for once the write has ended', async () => {
  const cache = new QueryClient();
  const { answers, rating } = filmPage(cache, false);
  const write = await rate(cache, 1);
  answers[0]?.(null);
  await Promise.resolve();
  expect([rating(), answers.length]).toEqual([undefined, 1]);
  write.end();
  expect(answers.length).toBe(2);
  answers[1]?.(1);
  await vi.waitFor(() => expect(rating()).toBe(1));
});

test('a failed write alone puts back what was there, and nothing is fetched', async () => {
  const cache = new QueryClient();
  const { answers, rating } = filmPage(cache, true);
  const write = await rate(cache, 1);
  expect(rating()).toBe(1);
  write.fail();
  write.end();
  expect([rating(), answers.length]).toEqual([null, 0]);
});

test('after a failure beside another write the service is asked, once the last of them has ended', async () => {
  const cache = new QueryClient();
  const { answers, rating } = filmPage(cache, true);
  const [first, second] = [await rate(cache, 1), await rate(cache, -1)];
  first.fail();
  first.end();
  // The first write's restore has taken the second one's rating away too.
  expect([rating(), answers.length]).toEqual([null, 0]);
  second.end();
  expect(answers.length).toBe(1);
  answers[0]?.(-1);
  await vi.waitFor(() => expect(rating()).toBe(-1));

  const later = await rate(cache, 0);
  later.fail();
  later.end();
  expect([rating(), answers.length]).toEqual([-1, 1]);
});

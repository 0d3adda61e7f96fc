import { expect, test } from 'vitest';
import type { ChapterShowing, Showing } from '@/player/engine/showing.types';
import { chapterNeighbours } from './chapter-neighbours';
import { aSaga } from './titles.rig';

const saga = aSaga([[600, 600], [600]]);
const at = (arc: number, chapter: number): ChapterShowing => ({
  kind: 'chapter',
  sagaId: 's1',
  arc,
  chapter,
  title: 'A Series',
  subtitle: null,
  startAt: 77,
});
const beside = (showing: Showing, of = saga) => {
  const found = chapterNeighbours(of, showing, ({ title }) => title, String);
  return found && [found.prev, found.next].map((one) => one && `${one.arc}:${one.chapter}`);
};

test('neighbours cross seasons and end with the series', () => {
  expect([beside(at(1, 1)), beside(at(1, 2)), beside(at(2, 1))]).toEqual([
    [null, '1:2'],
    ['1:1', '2:1'],
    ['1:2', null],
  ]);
  expect([beside(at(5, 1)), beside(at(1, 1), aSaga([[600]])), beside({ ...at(1, 1), sagaId: 's9' })]).toEqual([
    null,
    null,
    null,
  ]);
  expect(beside({ kind: 'reel', reelId: 's1', title: 'A Film' })).toBeNull();
});

test('a neighbour starts from its beginning under its own title', () => {
  const next = chapterNeighbours(saga, at(1, 1), ({ title }) => title, String)?.next;
  expect(next).toMatchObject({ title: 'A Series', subtitle: 'Chapter 2' });
  expect(next).not.toHaveProperty('startAt');
});

import { expect, test } from 'vitest';
import { CoverWatch } from './cover-watch';

test('a lifted cover settles only by its own wait', () => {
  const watch = new CoverWatch(false);
  expect(watch.change(false)).toBeNull();
  expect(watch.settled(false)).toBeNull();
  watch.change(true);
  const early = watch.change(false);
  watch.change(true);
  const late = watch.change(false);
  expect(watch.land(early as number)).toBe(false);
  expect(watch.settled(false)).toBe(false);
  expect(watch.land(late as number)).toBe(true);
  expect([watch.settled(false), watch.settled(true)]).toEqual([true, false]);
  expect(new CoverWatch(false, true).settled(false)).toBe(true);
});

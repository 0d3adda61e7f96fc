import { expect, test } from 'vitest';
import { PAN_IDLE, type PanBody, panScrub, SCRUB_START, scrubStep } from './scrubbing';

test.each([
  ['quick presses go further and further', 100, [2, 4, 8, 16, 30, 30]],
  ['calm presses keep their step', 400, [2, 2, 2]],
  ['slow presses start small again', 600, [2, 2]],
])('paused, %s', (_, gap, steps) => {
  let pace = SCRUB_START;
  const taken = steps.map((_, press) => {
    const step = scrubStep(pace, false, 10, 1_000_000 + press * gap);
    pace = step.pace;
    return step.sec;
  });
  expect(taken).toEqual(steps);
  expect(scrubStep(pace, true, 10, 0)).toEqual({ sec: 10, pace });
});

test('a drag takes hold after some way to the side, and follows the finger from there', () => {
  const span = { fromSec: 100, screenWidth: 1000, spanSec: 500, reachSec: 300 };
  let latch = PAN_IDLE;
  const pan = (body: PanBody) => {
    const step = panScrub(latch, body, span);
    latch = step.hold;
    return step.sec;
  };
  expect([pan({ state: 'Began' }), pan({ x: 11 }), pan({ x: 20, y: 20 })]).toEqual([null, null, null]);
  expect([pan({ x: -20 }), pan({ x: 80 }), pan({ x: 980 }), pan({ x: -980 })]).toEqual([100, 150, 300, 0]);
  expect(pan({ state: 'Ended', x: 80 })).toBe(null);
  expect(latch).toBe(PAN_IDLE);
});

import { expect, test } from 'vitest';
import { HINT_IDLE, type HintInputs, hintStep } from './buffering-hint';

const QUIET: HintInputs = { buffering: false, startup: false, faulted: false };
const BUFFERING = { ...QUIET, buffering: true };
const STARTUP = { ...QUIET, startup: true };

/** When the hint shows and hides, given the times at which something happens. */
function shows(...events: [at: number, inputs: HintInputs][]): number[] {
  const changes: number[] = [];
  let clock = HINT_IDLE;
  let shown = false;
  events.forEach(([from, inputs], place) => {
    const end = events[place + 1]?.[0] ?? Number.POSITIVE_INFINITY;
    for (let now = from; now < end; ) {
      const step = hintStep(clock, inputs, now);
      clock = step.clock;
      if (step.shown !== shown) changes.push(now);
      shown = step.shown;
      now = step.wakeInMs === null ? end : now + step.wakeInMs;
    }
  });
  return changes;
}

test.each<[string, ReturnType<typeof shows>, number[]]>([
  ['a short wait', shows([0, BUFFERING], [300, QUIET]), []],
  ['a wait that ends soon after its hint came', shows([0, BUFFERING], [500, QUIET]), [400, 1000]],
  ['a long wait', shows([0, BUFFERING], [2000, QUIET]), [400, 2000]],
  ['a start without a picture', shows([0, STARTUP], [100, QUIET]), [0, 600]],
  ['a wait that comes back while the hint still stands', shows([0, BUFFERING], [500, QUIET], [700, BUFFERING]), [400]],
  ['a fault', shows([0, BUFFERING], [500, { ...BUFFERING, faulted: true }]), [400, 500]],
])('%s', (_, changes, expected) => {
  expect(changes).toEqual(expected);
});

import { act } from 'react';
import { createRoot, type Root } from 'react-dom/client';
import { afterEach, expect, test, vi } from 'vitest';
import { useBoundaryClock } from './clocks';
import type { Airing } from './records.types';

const at = (time: string) => Date.parse(`2024-03-01T${time}Z`);
const airing = (from: string, to: string) => ({ startsAt: at(from), endsAt: at(to) }) as Airing;

let root: Root;

function Clock({ airings }: { airings: readonly Airing[] }) {
  return new Date(useBoundaryClock(airings)).toISOString().slice(11, 16);
}

afterEach(async () => {
  await act(async () => root.unmount());
  vi.useRealTimers();
});

test.each([
  ['each change of programme', [airing('10:00', '11:00'), airing('11:00', '11:50')], ['10:30', '11:00', '11:50']],
  ['every hour before a far end', [airing('10:00', '12:45')], ['10:30', '11:30', '12:30', '12:45']],
  ['nothing, once all is over', [airing('08:00', '09:00')], ['10:30']],
])('the clock of listings moves at %s', async (_, airings, moves) => {
  (globalThis as { IS_REACT_ACT_ENVIRONMENT?: boolean }).IS_REACT_ACT_ENVIRONMENT = true;
  vi.useFakeTimers({ now: at('10:30'), toFake: ['Date', 'setTimeout', 'clearTimeout'] });
  const place = document.createElement('p');
  root = createRoot(place);
  await act(async () => root.render(<Clock airings={airings} />));
  const seen = [place.textContent];
  while (vi.getTimerCount() > 0) {
    await act(async () => void vi.advanceTimersToNextTimer());
    seen.push(place.textContent);
  }
  expect(seen).toEqual(moves);
});

import { mount, pause } from '@browser/react-native/testing';
import { expect, test, vi } from 'vitest';
import { createQueryAgent, QueryClientProvider, useQuery } from '@/state';
import { FrontScope } from './front-scope';

const MINUTE = 60_000;

const ask = vi.fn(async () => 'films');
const Films = () => useQuery({ queryKey: ['films'], queryFn: ask, staleTime: MINUTE }).data;

test('what lies beneath another page asks for nothing, and once it is seen again only for what has grown old', async () => {
  const client = createQueryAgent();
  // The same element: a cover draws nothing anew.
  const films = <Films />;
  const show = async (front: boolean) => {
    await mount(
      <QueryClientProvider client={client}>
        <FrontScope front={front}>{films}</FrontScope>
      </QueryClientProvider>,
    );
    return ask.mock.calls.length;
  };
  expect(await show(false)).toBe(0);
  expect(await show(true)).toBe(1);
  expect(await show(false)).toBe(1);
  await pause(MINUTE / 2);
  expect(await show(true)).toBe(1);
  expect(await show(false)).toBe(1);
  await pause(MINUTE);
  expect(ask).toHaveBeenCalledTimes(1);
  expect(await show(true)).toBe(2);
});

import { drawn, mount } from '@browser/react-native/testing';
import { expect, test, vi } from 'vitest';
import { filmsBench } from '@/features/reels/screens/bench.rig';
import { FrontScope } from '@/kit';

import { adoptStationNames } from './service.rig';
import { useEveryStation } from './state';

function Names() {
  return useEveryStation()
    .data?.map(({ id }) => id)
    .join(' ');
}

test('the list of all channels is fetched again only for its gaps, however old it is', async () => {
  const { around, answers, cache, calls } = filmsBench({
    'GET categories': [{ id: 1 }, { id: 2 }],
    'GET categoryStations/1/': [{ id: 'a' }],
    'GET categoryStations/2/': 402,
  });
  adoptStationNames();
  const show = (front = true) =>
    mount(
      around(
        <FrontScope front={front}>
          <Names />
        </FrontScope>,
      ),
    );
  const comeBack = async () => {
    for (const query of cache.getQueryCache().getAll()) query.setState({ dataUpdatedAt: 1 });
    await show(false);
    await show();
    await drawn();
  };
  const place = await show();
  await vi.waitFor(() => expect(place.textContent).toBe('a'));
  answers['GET categoryStations/2/'] = [{ id: 'b' }];
  await comeBack();
  await vi.waitFor(() => expect(place.textContent).toBe('a b'));
  const asked = calls().length;
  await comeBack();
  expect(calls()).toHaveLength(asked);
});

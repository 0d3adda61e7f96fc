import { mount, pause } from '@browser/react-native/testing';
import { expect, test, vi } from 'vitest';
import { filmsBench } from '@/features/reels/screens/bench.rig';
import { adoptStationNames } from './service.rig';
import { stationShowing, useListedShowing } from './showings';

const Title = ({ id, name }: { id: string; name: string }) =>
  `Now: ${useListedShowing(stationShowing({ id, name })).title}`;

test('a channel of which only the id is known gets its name, and plays without one that does not come', async () => {
  const { around, calls } = filmsBench({
    'GET stationsByListing/7': [{ id: '7', name: 'Seven' }],
    'GET stationsByListing/8': 500,
  });
  adoptStationNames();
  const place = await mount(around(<Title id="7" name="" />));
  await vi.waitFor(() => expect(place.textContent).toBe('Now: Seven'));
  await mount(around(<Title id="8" name="" />));
  await vi.waitFor(() => expect(calls()).toContain('GET stationsByListing/8'));
  await pause(100);
  expect(place.textContent).toBe('Now: ');
  await mount(around(<Title id="9" name="Nine" />));
  expect(place.textContent).toBe('Now: Nine');
  expect(calls()).not.toContain('GET stationsByListing/9');
});

import { focused, mount, press } from '@browser/react-native/testing';
import { beforeEach, expect, test, vi } from 'vitest';
import { pageBench } from '@/features/reels/screens/bench.fixture';
import { stationService } from '@/features/stations/service.fixture';
import { adoptTranslations, bootI18n } from '@/foundation';
import type { BackGuard } from '@/lounge';
import { roamPrefs } from '@/state';
import player from '../../../../../demo/texts/player.json';
import reels from '../../../../../demo/texts/reels.json';
import stations from '../../../../../demo/texts/stations.json';
import RerunShelfLoungePage from './shelf-page';

bootI18n('en');
adoptTranslations({ en: { ...player, ...reels, ...stations } });
beforeEach(() => roamPrefs.open('ann'));

const SERVICE = {
  'GET categories': [{ id: 1, subCategories: [{ id: 9, name: 'Part of News' }] }],
  'GET rerunCategories': [
    { categoryId: 9, categoryName: 'Part of News' },
    { categoryId: 3, categoryName: 'Empty' },
    { categoryId: 4, categoryName: 'Drama' },
  ],
  'GET rerunStations/3': [],
  'GET rerunStations/4': [
    { id: 's1', name: 'One' },
    { id: 's2', name: ' ' },
  ],
};

test('categories without stations leave no rail; a default category is asked for, kept, and left with back', async () => {
  const { around, calls } = pageBench(stationService(SERVICE));
  const backGuard: BackGuard = { current: null };
  const props = { backGuard, onNested: vi.fn(), claimFocus: true, tabNode: null, tabHost: null, pillRef: undefined };
  const onOpenReruns = vi.fn();
  const place = await mount(around(<RerunShelfLoungePage {...props} onOpenReruns={onOpenReruns} />));
  await vi.waitFor(() => expect(document.body.textContent).toContain(stations.qg4jk3y6));
  expect(document.body.textContent).not.toContain('Part of News');
  await press('ArrowDown');
  expect(focused()).toBe('Drama');
  await press('Enter');
  await vi.waitFor(() => expect(roamPrefs.viewer().stationCategory).toBe(4));
  await vi.waitFor(() => expect(focused()).toBe('One'));
  await press('ArrowRight', 'Enter');
  expect(onOpenReruns).toHaveBeenCalledWith({ id: 's2', name: ' ', logo: null });

  expect([props.onNested.mock.lastCall, backGuard.current?.()]).toEqual([[true], true]);
  await vi.waitFor(() => expect(place.textContent).toMatch(/All channels.*Drama.*One/));
  expect([place.textContent, backGuard.current?.()]).toEqual([expect.not.stringContaining('Empty'), false]);
  expect(calls()).toContainEqual(expect.stringMatching(/rerunStations\/4.*sort_type=asc/));
});

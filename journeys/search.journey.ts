import { afterEach, beforeEach, expect, test } from 'vitest';
import { switchOff } from './device';
import { switchOn, type Television } from './television';

let tv: Television;
beforeEach(async () => {
  tv = await switchOn();
  await tv.signIn();
  await tv.reaches('Home');
});
afterEach(() => switchOff(tv));

test('search for a film, narrow it down, open it, and back to the same card', async () => {
  await tv.seeks('ArrowUp', 'Search');
  await tv.press('Enter');
  await tv.page.locator('input:focus').waitFor();
  await tv.type('light');
  await tv.press('Enter');
  await tv.reaches(/Lighthouse$/);
  await tv.sees('Series');

  await tv.seeks('ArrowUp', 'light');
  await tv.press('ArrowLeft');
  await tv.reaches('Filters');
  await tv.press('Enter');
  await tv.reaches('Drama');
  await tv.press('ArrowDown', 'ArrowDown', 'ArrowDown');
  await tv.seeks('ArrowRight', '6 or more');
  await tv.press('Enter', 'ArrowDown', 'ArrowDown');
  await tv.seeks('ArrowRight', 'Apply');
  await tv.press('Enter');
  await tv.reaches('Filters');
  await expect.poll(() => tv.page.getByText('Channels', { exact: true }).count()).toBe(0);

  await tv.page
    .getByLabel(/Lighthouse$/)
    .first()
    .waitFor();

  await tv.press('ArrowDown', 'ArrowDown', 'ArrowRight');
  const card = await tv.focused();
  await tv.press('Enter');
  await tv.reachesPlay();
  await tv.back();
  await tv.reaches(card ?? '');
  await tv.back();
  await tv.reaches('All');
  await tv.back();
  await tv.reaches('Search');
  // The rail's own way to the filters.
  await tv.seeks('ArrowLeft', 'Filters');
  await tv.press('Enter');
  await tv.reaches('Drama');
});

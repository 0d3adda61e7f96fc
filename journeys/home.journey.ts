import { afterEach, beforeEach, expect, test } from 'vitest';
import { switchOn, type Television } from './television';

let tv: Television;
beforeEach(async () => {
  tv = await switchOn();
});
afterEach(async () => {
  await tv.switchOff();
  expect(tv.errors).toEqual([]);
});

const plays = () =>
  expect
    .poll(() => tv.page.evaluate(() => document.querySelector('video')?.currentTime ?? 0), { timeout: 15_000 })
    .toBeGreaterThan(0);

test('a recent channel plays, becomes the newest, and starts the television next time', async () => {
  await tv.signIn();
  await tv.sees('Recent channels');
  await tv.reaches('Home');
  await tv.press('ArrowRight');
  const newest = (await tv.focused()) ?? '';
  await tv.press('ArrowRight');
  const channel = (await tv.focused()) ?? '';
  await tv.press('Enter');
  await plays();
  while ((await tv.page.locator('video').count()) > 0) await tv.back();
  await tv.reaches(channel);
  const left = async (name: string) => (await tv.page.getByLabel(name, { exact: true }).first().boundingBox())?.x ?? 0;
  await expect.poll(async () => (await left(channel)) < (await left(newest)), { timeout: 10_000 }).toBe(true);

  const saves = async () => (await tv.received('account/preferences')).filter(({ method }) => method === 'PUT').length;
  const before = await saves();
  await tv.hold('Enter', 1200);
  await tv.seeks('ArrowDown', 'Start with this channel');
  await tv.press('Enter');
  await tv.reaches(channel);
  await expect.poll(saves).toBeGreaterThan(before);
  await tv.page.reload();
  await plays();
});

test('a series leaves the list, and its neighbour has the remote; films are fetched ahead while the viewer rests', async () => {
  await tv.signIn();
  await tv.sees('My series to watch');
  await tv.press('ArrowRight', 'ArrowDown');
  // One that has begun would go on among what is to be continued.
  const neighbour = await tv.focused();
  await tv.press('ArrowRight');
  const series = (await tv.focused()) ?? '';
  await tv.hold('Enter', 1200);
  await tv.sees('Remove from my list?');
  await tv.seeks('ArrowRight', 'Remove');
  await tv.press('Enter');
  await tv.reaches(neighbour ?? '');
  expect(await tv.page.getByLabel(series, { exact: true }).count()).toBe(0);

  await expect
    .poll(async () => (await tv.received('films/in-category')).length, { timeout: 15_000 })
    .toBeGreaterThan(0);
});

test('who is new here finds something to begin with, and keeps it', async () => {
  await tv.signIn('new');
  await tv.sees('Here is something to begin with');
  await tv.press('ArrowRight', 'ArrowDown');
  const series = (await tv.focused()) ?? '';
  await tv.hold('Enter', 1200);
  await tv.sees('My series to watch');
  await tv.reaches(series);
  await tv.seeks('ArrowLeft', 'Home');
  await tv.press('ArrowDown', 'Enter');
  await tv.sees(/^Series$/);
  await tv.press('ArrowRight');
  await tv.reaches(series);
});

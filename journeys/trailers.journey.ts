import { afterEach, beforeEach, expect, test } from 'vitest';
import { switchOff } from './device';
import { switchOn, type Television } from './television';

let tv: Television;
beforeEach(async () => {
  tv = await switchOn({ isNew: true });
});
afterEach(() => switchOff(tv));

/** How many trailers play, and at which second the first of them is. */
const shown = () =>
  tv.page.evaluate(() => {
    const playing = [...document.querySelectorAll('video')].filter((video) => !video.paused);
    return { playing: playing.length, second: playing[0]?.currentTime ?? 0 };
  });
const counter = () => tv.page.getByText(/^\d+ \/ \d+\+?$/).textContent();

test('trailers introduce themselves once; the remote runs through them and opens the title of one', async () => {
  await tv.signIn();
  await tv.reaches('Try it');
  // In its first moment a select counts for the page before.
  await tv.page.waitForTimeout(800);
  await tv.press('Enter');
  await tv.reaches(/my list/);
  await expect.poll(async () => (await shown()).second).toBeGreaterThan(0.5);
  expect((await shown()).playing).toBe(1);

  await tv.press('ArrowDown');
  await expect.poll(counter).toMatch(/^2 /);
  await expect.poll(async () => (await shown()).second).toBeGreaterThan(0);
  await tv.press(' ');
  await expect.poll(async () => (await shown()).playing).toBe(0);
  await tv.press('ArrowDown');
  await expect.poll(counter).toMatch(/^3 /);
  await expect.poll(async () => (await shown()).playing).toBe(1);

  await tv.seeks('ArrowRight', 'Details');
  await tv.press('Enter');
  await tv.reachesPlay();
  await expect.poll(async () => (await shown()).playing).toBe(0);
  await tv.back();
  await tv.reaches('Details');
  expect(await counter()).toMatch(/^3 /);
  await tv.seeks('ArrowLeft', 'Watch');
  await tv.press('Enter');
  await expect.poll(async () => (await tv.received('links/')).length).toBeGreaterThan(0);

  await tv.page.reload();
  await tv.reaches('Home');
  await tv.page.waitForTimeout(2500);
  expect(await tv.page.getByText('Try it').count()).toBe(0);
});

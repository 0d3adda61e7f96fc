import { afterEach, beforeEach, expect, test } from 'vitest';
import { switchOff } from './device';
import { type Phone, switchOnPhone } from './phone';

let phone: Phone;
beforeEach(async () => {
  phone = await switchOnPhone();
  await phone.signIn();
  await phone.sees('Recent channels');
});
afterEach(() => switchOff(phone));

const turn = (width: number, height: number) => phone.page.setViewportSize({ width, height });

/** The pictures that move now, and how many of them are heard. */
const pictures = () =>
  phone.page.evaluate(() => {
    const playing = [...document.querySelectorAll('video')].filter((video) => !video.paused && video.currentTime > 0);
    return { playing: playing.length, heard: playing.filter(({ muted }) => !muted).length };
  });
const plays = (playing: number, heard = 1) => expect.poll(pictures).toEqual({ playing, heard });

/** The tiles in the order in which they are read. */
const tiles = () =>
  phone.page.evaluate(() => {
    const names = ['Arena One', 'Arena Two', 'Ashbridge 24', 'Ledger Business'];
    const place = (name: string) => {
      const tile = document.querySelector(`[aria-label="${name}"]:not([role])`)?.getBoundingClientRect();
      return tile ? tile.top * 10_000 + tile.left : 0;
    };
    return names.sort((one, other) => place(one) - place(other)).join(', ');
  });

const widest = () =>
  phone.page.evaluate(() => Math.max(...[...document.querySelectorAll('video')].map((video) => video.clientWidth)));

test('four channels play side by side; one is dragged onto another, one takes the whole screen', async () => {
  await phone.hold('Ledger Business');
  await phone.tap('Add to multiview', 'Add a channel');
  await phone.tap('Arena One', 'Arena Two', 'Ashbridge 24');
  await phone.sees('All 4 places are taken. Remove a channel first.');
  await phone.back();
  await plays(4);
  expect(await tiles()).toBe('Ledger Business, Arena One, Arena Two, Ashbridge 24');

  await phone.drag('Arena One', [0, 110], 300, 450);
  await expect.poll(tiles).toBe('Ledger Business, Ashbridge 24, Arena Two, Arena One');
  await phone.tap('Arena Two');
  await phone.sees('You hear');
  await phone.tapTwice('Arena One');
  await phone.sees('Double-tap to see all channels');
  await turn(844, 390);
  await expect.poll(widest).toBeGreaterThan(800);
  await phone.back();
  await expect.poll(widest).toBeLessThan(400);
  await plays(4);
  await turn(390, 844);
  await phone.back();
  await phone.sees('Recent channels');
  await plays(0, 0);

  // One of them in the player, from where back leads home.
  await phone.hold('Ledger Business');
  await phone.tap(/multiview/i, 'Options', 'Open in the player');
  await phone.tapControl('Report a problem');
  await phone.back();
  await phone.back();
  await phone.sees('Recent channels');
});

/** The title of the trailer that plays. */
const title = () =>
  phone.page.evaluate(() => {
    let page: HTMLElement | null = [...document.querySelectorAll('video')].find((video) => !video.paused) ?? null;
    while (page && !page.textContent) page = page.parentElement;
    return page?.textContent;
  });

test('trailers are swiped through, also after the phone was turned; a hidden one rests', async () => {
  await phone.tap('Trailers');
  await plays(1);
  const first = await title();
  await phone.swipe([195, 600], [195, 100]);
  await expect.poll(title).not.toBe(first);
  await plays(1);
  const second = await title();
  // The page has glided to its place by then, and the viewer watches for a moment.
  await phone.page.waitForTimeout(1500);
  await turn(844, 390);
  await phone.page.waitForTimeout(1000);
  expect(await title()).toBe(second);
  await phone.swipe([300, 40], [300, 280]);
  await expect.poll(title).toBe(first);
  await turn(390, 844);
  await plays(1);
  expect(await title()).toBe(first);
  await phone.tap('Home');
  await plays(0, 0);
});

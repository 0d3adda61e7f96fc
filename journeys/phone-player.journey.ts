import { afterAll, beforeAll, expect, test } from 'vitest';
import { type Phone, switchOnPhone } from './phone';

let phone: Phone;
beforeAll(async () => {
  phone = await switchOnPhone();
  await phone.signIn();
  await phone.tap('Browse', 'Seven Nights in Cloud Farm');
});
afterAll(async () => {
  await phone.switchOff();
  expect(phone.errors).toEqual([]);
});

const position = () => phone.page.locator('video').evaluate((video: HTMLVideoElement) => video.currentTime);

/** Calls the controls, which go by themselves. */
async function controls(): Promise<void> {
  const pause = phone.page.getByLabel('Pause').filter({ visible: true });
  for (let taps = 0; taps < 40 && (await pause.count()) === 0; taps++) {
    await phone.page.touchscreen.tap(100, 100);
    await phone.page.waitForTimeout(500);
  }
}

test('a film is searched, locked, turned and left by a finger, and goes on where it was', async () => {
  await phone.tap('Play');
  await controls();
  await phone.drag('Seek bar', [60, 0]);
  await expect.poll(position, { timeout: 20_000 }).toBeGreaterThan(1000);

  await controls();
  await phone.tap('Lock the screen');
  await phone.back();
  await phone.tap('Unlock');

  await phone.page.setViewportSize({ width: 844, height: 390 });
  await controls();
  await phone.tap(/^Subtitles/, 'Spanish');
  await phone.page.getByText('En camino').waitFor();
  await controls();
  await phone.tap('Back');
  await phone.page.setViewportSize({ width: 390, height: 844 });
  await phone.sees('Resume');
  expect((await phone.received('films/position')).length).toBeGreaterThan(0);
});

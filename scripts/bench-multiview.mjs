const PAUSE_MS = 120;
const STATIONS = 4;

/** From home to four channels that play side by side. */
export async function openTiles(page) {
  const press = async (...keys) => {
    for (const key of keys) {
      await page.keyboard.press(key);
      await page.waitForTimeout(PAUSE_MS);
    }
  };
  const reach = (name) =>
    page.waitForFunction((name) => globalThis.focusHolder?.()?.getAttribute('aria-label') === name, name);
  const tiles = (count) => page.waitForFunction((count) => document.querySelectorAll('video').length === count, count);
  for (let added = 0; added < STATIONS; added++) {
    await press('ArrowDown');
    await reach('Add a channel');
    await press('Enter');
    await page.getByRole('tab', { name: 'All' }).waitFor();
    await page.getByText('Add', { exact: true }).first().waitFor();
    await page.waitForTimeout(PAUSE_MS);
    await press(...Array(added + 1).fill('ArrowDown'), 'Enter');
    await tiles(added + 1);
  }
  await page.waitForFunction(() => [...document.querySelectorAll('video')].every((video) => video.currentTime > 0));
}

const PAUSE_MS = 80;
const PLAYING = 6;

/** Signs in as a member whose cameras all play on one wall. */
export async function openCameras(page) {
  await page.getByText('Username').first().waitFor();
  for (const key of [...'camera', 'ArrowDown', ...'camera', 'Enter']) await page.keyboard.press(key);
  await page.waitForFunction(
    (count) => [...document.querySelectorAll('video')].filter(({ currentTime }) => currentTime > 0).length >= count,
    PLAYING,
  );
  await page.waitForTimeout(PAUSE_MS);
}

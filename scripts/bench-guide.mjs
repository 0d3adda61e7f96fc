const CELL = '[role="button"][aria-label*="Programme"]';
const PRESS_MS = 300;

/** Waits until the guide has its programmes. */
export async function openGuide(page) {
  await page.locator(CELL).first().waitFor();
}

/** From the live section to the first channel of the application's own guide. */
export async function openTvGuide(page) {
  const tab = page.getByRole('tab', { name: 'TV guide' });
  await tab.waitFor();
  await tab.evaluate((element) => element.focus());
  await page.keyboard.press('Enter');
  await page.getByText('Channels', { exact: true }).nth(1).waitFor();
  for (const key of ['ArrowDown', 'ArrowDown']) {
    await page.waitForTimeout(PRESS_MS);
    await page.keyboard.press(key);
  }
}

/** As a remote control repeats a held key. */
const REPEAT_MS = 50;
const HELD_MS = 5000;

/** The share of the guide that shows nothing: a dot in each place where a cell should be. */
function blankShare() {
  const [column, row, ruler, step] = [230, 84, 40, 45];
  let [dots, blank] = [0, 0];
  for (let y = ruler + row / 2; y < window.innerHeight; y += row) {
    for (let x = column + step; x < window.innerWidth; x += step) {
      dots += 1;
      if (!document.elementFromPoint(x, y)?.closest('[role="button"]')) blank += 1;
    }
  }
  return (100 * blank) / dots;
}

/** Whether the guide is drawn to its edges in the moment in which a held key is let go. */
export async function* measureHeldKeys(browser, address, slowdown) {
  for (const [name, key] of [
    ['to the right', 'ArrowRight'],
    ['down', 'ArrowDown'],
  ]) {
    const context = await browser.newContext({ viewport: { width: 1920, height: 1080 }, locale: 'en-GB' });
    const page = await context.newPage();
    await page.goto(`${address}bench/#guide`);
    await openGuide(page);
    const session = await context.newCDPSession(page);
    await session.send('Emulation.setCPUThrottlingRate', { rate: slowdown });
    await page.waitForTimeout(HELD_MS);
    for (const until = Date.now() + HELD_MS; Date.now() < until; ) {
      await page.keyboard.down(key);
      await page.waitForTimeout(REPEAT_MS);
    }
    await page.keyboard.up(key);
    const value = await page.evaluate(blankShare);
    yield { name: `guide: blank after 5 s ${name}`, value, unit: '%', most: 0 };
    await context.close();
  }
}

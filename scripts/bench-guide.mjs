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
    await page.locator('[role="button"]').first().waitFor();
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

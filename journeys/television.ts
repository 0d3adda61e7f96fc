import { chromium, type Page } from 'playwright-core';
import { serveApplication } from '../scripts/application.mjs';
import { findChromium } from '../scripts/chromium.mjs';

export interface Television {
  page: Page;
  /** The page's address; the service answers below it at `/~host/…`. */
  address: string;
  /** Presses keys one after the other, as a thumb does. */
  press(...keys: string[]): Promise<void>;
  switchOff(): Promise<void>;
}

const BETWEEN_PRESSES_MS = 60;

/** A television of its own: browser, page and service share nothing with those of other journeys. */
export async function switchOn(): Promise<Television> {
  const [server, browser] = await Promise.all([
    serveApplication({ outDir: process.env.PAGE_FOLDER }),
    chromium.launch({ executablePath: findChromium() }),
  ]);
  const page = await browser.newPage({ viewport: { width: 1920, height: 1080 }, locale: 'en-GB' });
  await page.goto(server.address);
  return {
    page,
    address: server.address,
    async press(...keys) {
      for (const key of keys) {
        await page.keyboard.press(key);
        await page.waitForTimeout(BETWEEN_PRESSES_MS);
      }
    },
    async switchOff() {
      await browser.close();
      await server.close();
    },
  };
}

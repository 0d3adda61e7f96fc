import { chromium, type Page } from 'playwright-core';
import { serveApplication } from '../scripts/application.mjs';
import { findChromium } from '../scripts/chromium.mjs';
import { knowTrailers } from '../scripts/known-trailers.mjs';

export type Key = 'ArrowUp' | 'ArrowDown' | 'ArrowLeft' | 'ArrowRight' | 'Enter' | 'Escape' | ' ';

const BETWEEN_PRESSES_MS = 60;
const BETWEEN_BACKS_MS = 350;
const FIRST_MOMENT_MS = 350;
const WAIT_MS = 10_000;
const LONG_PRESS_MS = 700;

/** A television of its own: browser, page and service share nothing with those of other journeys. */
export class Television {
  readonly page: Page;
  /** The page's address; the service answers below it at `/~host/…`. */
  readonly address: string;
  /** What went wrong in the page; a journey ends without any. */
  readonly errors: string[] = [];
  readonly #end: () => Promise<void>;

  constructor(page: Page, address: string, end: () => Promise<void>) {
    this.page = page;
    this.address = address;
    this.#end = end;
    page.on('pageerror', (error) => this.errors.push(String(error.stack)));
  }

  /** Presses keys one after the other, as a thumb does. */
  async press(...keys: Key[]): Promise<void> {
    for (const key of keys) {
      await this.page.keyboard.press(key);
      await this.page.waitForTimeout(BETWEEN_PRESSES_MS);
    }
  }

  /** Back, as a viewer presses it who looks at the screen: two within 300 ms count as one. */
  async back(): Promise<void> {
    await this.page.waitForTimeout(BETWEEN_BACKS_MS);
    await this.press('Escape');
  }

  async hold(key: Key, ms = LONG_PRESS_MS): Promise<void> {
    await this.page.keyboard.down(key);
    await this.page.waitForTimeout(ms);
    await this.page.keyboard.up(key);
  }

  async type(text: string): Promise<void> {
    await this.page.keyboard.type(text);
  }

  /** The label or the text of the element that the remote control is on. */
  focused(): Promise<string | null> {
    return this.page.evaluate(() => {
      const element = globalThis.focusHolder();
      return element && (element.getAttribute('aria-label') ?? element.textContent);
    });
  }

  /** What the card under the remote control shows beside its picture: the star of the viewer's list, the watched share. */
  card(): Promise<{ star: boolean; watched: number | null }> {
    return this.page.evaluate(() => {
      const card = globalThis.focusHolder();
      const parts = [...(card?.querySelectorAll<HTMLElement>('div') ?? [])];
      const bar = parts.find((part) => part.offsetHeight > 0 && part.offsetHeight <= 5 && part.childElementCount === 1);
      const fill = bar?.firstElementChild as HTMLElement | undefined;
      return {
        star: Boolean(card?.querySelector('svg')),
        watched: bar && fill ? fill.offsetWidth / bar.offsetWidth : null,
      };
    });
  }

  /** The heading above the row of cards that the remote control is on. */
  rail(): Promise<string | null> {
    return this.page.evaluate(() => {
      const card = globalThis.focusHolder();
      const top = card?.getBoundingClientRect().top ?? 0;
      for (let part = card; part; part = part.parentElement) {
        const before = part.previousElementSibling;
        if (before?.textContent && before.getBoundingClientRect().bottom <= top) return before.textContent;
      }
      return null;
    });
  }

  /** Waits until the remote control is on an element with this name. */
  async reaches(name: string | RegExp): Promise<void> {
    const until = Date.now() + WAIT_MS;
    let focused: string | null = null;
    while (Date.now() < until) {
      // A page that is just starting again can't be asked.
      focused = await this.focused().catch(() => null);
      if (focused !== null && (name instanceof RegExp ? name.test(focused) : focused === name)) return;
      await this.page.waitForTimeout(BETWEEN_PRESSES_MS);
    }
    throw new Error(`The remote control is on "${focused}", not on ${name}`);
  }

  /** The same for what plays from a title's page, which takes no select in the first moment. */
  async reachesPlay(name: string | RegExp = /^Play|^Resume/): Promise<void> {
    await this.reaches(name);
    await this.page.waitForTimeout(FIRST_MOMENT_MS);
  }

  /** Presses one key until the remote control is on an element with this name. */
  async seeks(key: Key, name: string): Promise<void> {
    for (let presses = 0; presses < 20 && (await this.focused()) !== name; presses++) await this.press(key);
    await this.reaches(name);
  }

  async sees(text: string | RegExp): Promise<void> {
    await this.page.getByText(text).filter({ visible: true }).first().waitFor({ timeout: WAIT_MS });
  }

  /** Signs in on a television that asks for it, and says who is watching where several may. */
  async signIn(name = 'demo'): Promise<void> {
    await this.sees('Username');
    await this.type(name);
    await this.press('ArrowDown');
    await this.type(name);
    await this.press('Enter');
    if (name === 'demo') await this.watchAs('Alex');
  }

  /** Answers the question who is watching. */
  async watchAs(viewer: string): Promise<void> {
    await this.sees('Who is watching?');
    await this.seeks('ArrowRight', viewer);
    await this.press('Enter');
  }

  /** From the home page, where the application starts, to films and series; the remote control stays on the rail. */
  async showFilms(): Promise<void> {
    await this.reaches('Home');
    await this.seeks('ArrowDown', 'Films & series');
    await this.press('Enter');
    await this.sees('Recently added');
  }

  /** Makes the service behave: approve a code, end all bearers, go dark, delay or fail a route. */
  async service(order: string, body: object = {}): Promise<Record<string, unknown>> {
    const reply = await fetch(`${this.address}~control/${order}`, { method: 'POST', body: JSON.stringify(body) });
    return reply.json();
  }

  /** The requests that came in and whose "host/path" holds this piece. */
  async received(piece: string): Promise<{ method: string; path: string }[]> {
    const reply = await fetch(`${this.address}~control/received?path=${encodeURIComponent(piece)}`);
    return (await reply.json()).received;
  }

  switchOff(): Promise<void> {
    return this.#end();
  }
}

/** On a new television the trailers introduce themselves over whatever is shown. */
export async function switchOn({
  isNew = false,
  outDir = process.env.PAGE_FOLDER,
  args = [] as string[],
} = {}): Promise<Television> {
  const [server, browser] = await Promise.all([
    serveApplication({ outDir }),
    chromium.launch({ executablePath: findChromium(), args: ['--autoplay-policy=no-user-gesture-required', ...args] }),
  ]);
  const page = await browser.newPage({ viewport: { width: 1920, height: 1080 }, locale: 'en-GB' });
  if (!isNew) await knowTrailers(page);
  const television = new Television(page, server.address, async () => {
    await browser.close();
    await server.close();
  });
  await page.goto(server.address);
  return television;
}

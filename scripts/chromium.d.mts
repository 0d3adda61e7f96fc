/** The browser for tests: CHROMIUM_PATH, one on PATH, or the one in Playwright's own folder. */
export function findChromium(): string | undefined;

/** Installs a browser where there is none; undefined when that failed. */
export function installChromium(): string | undefined;

import type { BrowserContext, Page } from 'playwright-core';

export function knowTrailers(target: Page | BrowserContext): Promise<unknown>;

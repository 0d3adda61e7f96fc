import { fileURLToPath } from 'node:url';
import { buildPage } from '../scripts/application.mjs';

/** Once before all journeys, unless the page has been built for them already. */
export default async function setup(): Promise<void> {
  if (process.env.PAGE_FOLDER) return;
  const cache = process.env.CACHE_NAME ?? 'main';
  process.env.PAGE_FOLDER = fileURLToPath(new URL(`../.cache/page-${cache}`, import.meta.url));
  await buildPage(process.env.PAGE_FOLDER);
}

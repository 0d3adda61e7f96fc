import { readFileSync } from 'node:fs';

/** The site of the service in `demo/`, which the page's own server brings along. */
export const EMBEDDED_SITE = 'https://demo.test';

/** The site of the service that the page speaks to, or an empty text: the brand's, unless the environment names another. */
export function serviceSite() {
  const brand = JSON.parse(readFileSync(new URL('../brand.json', import.meta.url), 'utf8'));
  try {
    const { protocol, host, origin } = new URL(process.env.SITE_URL || brand.SITE_URL);
    // The client begins at the host `backend.` before the site, which an address of numbers can't have.
    return protocol === 'https:' && new URL(`https://backend.${host}`) ? origin : '';
  } catch {
    return '';
  }
}

export function serviceSiteOrEnd() {
  const site = serviceSite();
  if (site) return site;
  console.error(
    `SITE_URL must be the https address of your service's site, like https://tv.example. The embedded one is ${EMBEDDED_SITE}.`,
  );
  process.exit(1);
}

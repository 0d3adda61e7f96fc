import { readFileSync } from 'node:fs';

/** The site of the service in `demo/`, which the page's own server brings along. */
export const EMBEDDED_SITE = 'https://demo.test';

export const isEmbedded = (site) => /^(https?:\/\/)?demo\.test(?=$|\/)/i.test(site);

/** The site of the service that the page speaks to: the brand's, unless the environment names another. */
export function serviceSite() {
  const brand = JSON.parse(readFileSync(new URL('../brand.json', import.meta.url), 'utf8'));
  return process.env.SITE_URL || brand.SITE_URL || '';
}

export function serviceSiteOrEnd() {
  const site = serviceSite();
  if (site) return site;
  console.error(`brand.json names no service. Set SITE_URL to its site; the embedded one is ${EMBEDDED_SITE}.`);
  process.exit(1);
}

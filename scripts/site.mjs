import { BrandFault, checkPictures, readBrand, unreadNames } from './brand.mjs';

/** The site of the service in `demo/`, which the page's own server brings along. */
export const EMBEDDED_SITE = 'https://demo.test';

/** The service's site: the brand's, unless the environment names another. An empty text if that is no HTTPS address. */
export function serviceSite() {
  const written = process.env.SITE_URL || readBrand().SITE_URL;
  try {
    const { protocol, host, origin } = new URL(written);
    // The client begins at the host `backend.` before the site, which an address of numbers can't have.
    return protocol === 'https:' && new URL(`https://backend.${host}`) ? origin : '';
  } catch {
    return '';
  }
}

/** Ends with a line that says what to write when the brand can't be built. */
export function serviceSiteOrEnd() {
  let fault = `SITE_URL must be the https address of your service's site, like https://tv.example. The embedded one is ${EMBEDDED_SITE}.`;
  try {
    const unread = unreadNames(readBrand());
    if (unread) console.warn(unread);
    checkPictures();
    const site = serviceSite();
    if (site) return site;
  } catch (error) {
    if (!(error instanceof BrandFault)) throw error;
    fault = error.message;
  }
  console.error(fault);
  process.exit(1);
}

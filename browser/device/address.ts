const ABSOLUTE = /^https?:\/\/([^/?#\s@]+)(\/[^?#]*)?(\?[^#]*)?(#.*)?$/i;

export function isAbsoluteHttp(url: string): boolean {
  return ABSOLUTE.test(url);
}

/**
 * The service's address as the page can reach it: `https://api.demo.test/x` is served as `/~api.demo.test/x` by the
 * page's own server. Addresses of the page itself and those that are not http stay as they are.
 */
export function servedAddress(url: string): string {
  const [, host, path = '/', query = '', hash = ''] = ABSOLUTE.exec(url) ?? [];
  if (!host || host === globalThis.location?.host) return url;
  return `/~${host}${path}${query}${hash}`;
}

/** The service's own address behind one that `servedAddress` gave, with or without the page's origin before it. */
export function realAddress(url: string): string {
  const origin = globalThis.location?.origin;
  const path = origin && url.startsWith(`${origin}/`) ? url.slice(origin.length) : url;
  return path.startsWith('/~') ? `https://${path.slice(2)}` : url;
}

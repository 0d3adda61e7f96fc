/** Stream hosts know the client by it, on every engine. */
export const DESKTOP_AGENT =
  'Mozilla/5.0 (Macintosh; Intel Mac OS X 10_15_7) AppleWebKit/605.1.15 (KHTML, like Gecko) Version/17.0 Safari/605.1.15';

const WEB_ADDRESS = /^https?:\/\//i;
const ORIGIN = /^(https?:\/\/)(?:[^/?#]*@)?([^/?#]*)/i;

/** Files, data and cameras have addresses of other kinds. */
export const isWebAddress = (address: string | null | undefined): boolean => WEB_ADDRESS.test(address ?? '');

/** What a stream's host is told as its referrer: never the user name and password of an address. */
export function streamOrigin(address: string): string | null {
  const [, scheme, host] = ORIGIN.exec(address) ?? [];
  return scheme && host !== undefined ? `${scheme}${host}/` : null;
}

/** The request headers of a stream, or null for addresses that aren't web addresses. */
export function signalHeaders(address: string, extra: Record<string, string> = {}): Record<string, string> | null {
  const origin = streamOrigin(address);
  return origin ? { Referer: origin, 'User-Agent': DESKTOP_AGENT, ...extra } : null;
}

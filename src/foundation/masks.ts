import { MASK, maskAddresses, maskLongRuns, SECRET_WORDS } from './trail/masking';

/** A value after ":" or "=", also as a member of JSON text; a sentence such as "your password is wrong" stays whole. */
const ASSIGNED = new RegExp(
  `((?:^|[^A-Za-z0-9])["']?(?:[\\w-]*[_-])?(?:${SECRET_WORDS.join('|')})["']?\\s*[:=]\\s*)("[^"]*"|'[^']*'|[^\\s,;}&]+)`,
  'gi',
);
const SCHEME = /\b(Bearer|Basic)\s+([A-Za-z0-9+/=._~-]{8,})/gi;
const ADDRESS_HOST = /^(https?:\/\/)(?:[^/?#]*@)?([^/?#]*)/i;

/** Free text that users may read: sentences stay whole, secrets don't. */
export function maskText(text: string): string {
  const assigned = maskAddresses(text).replace(ASSIGNED, (_, lead: string, value: string) => {
    const quote = /^["']/.exec(value)?.[0] ?? '';
    return `${lead}${quote}${MASK}${quote}`;
  });
  return maskLongRuns(
    assigned.replace(SCHEME, (whole, scheme: string, run: string) =>
      /[\d=._]/.test(run) ? `${scheme} ${MASK}` : whole,
    ),
  );
}

/** An address without its user, its query and its secrets; the path tells which call it was. */
export function maskUrl(url: string): string {
  const host = ADDRESS_HOST.exec(url);
  if (!host) return maskRoute(url);
  return `${host[1]}${host[2]}${maskRoute(url.slice(host[0].length))}`;
}

/** A route without its query; parts that look like tokens are cut. */
export function maskRoute(route: string): string {
  if (ADDRESS_HOST.test(route)) return maskUrl(route);
  const path = route.split(/[?#]/, 1)[0] ?? '';
  return maskLongRuns(path) + (path.length < route.length ? '?…' : '');
}

/** A fault fit for the crash reporter. */
export function maskFault(fault: unknown): Error {
  const source = fault instanceof Error ? fault : new Error(typeof fault === 'string' ? fault : 'unknown fault');
  const masked = new Error(maskText(source.message));
  masked.name = source.name;
  if (source.stack) masked.stack = maskText(source.stack);
  return masked;
}

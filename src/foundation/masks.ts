import { MASK, maskAddresses, maskLongRuns, SECRET_WORDS, TOKEN_RUN } from './trail/masking';

/** Addresses that aren't the web's, such as a camera's, often carry a login. */
const OTHER_ADDRESS = /\b(?!https?:)([a-z][a-z\d+.-]{1,15}:\/\/)\S+/gi;
/** A name and its ":" or "=", quoted or not; the quotes of JSON inside JSON have backslashes. */
const NAMED = /(?<![\w-])([\w-]+)\\*["']?[ \t]*[:=]+>?[ \t]*/g;
/** Up to the closing quote of the same depth, else up to the next blank; a scheme word belongs to its credential. */
const VALUE = /(\\*["'])[\s\S]*?(?:(?<!\\)\1|$)|(?:(?:bearer|basic|digest|token)[ \t]+)?[^\s,;}\]]\S*/iy;
const WORD_BORDER = /[_-]|(?<=[a-z\d])(?=[A-Z])/;
const SCHEME = /\b(Bearer|Basic)(\s+)([A-Za-z0-9+/=._~-]{8,})/gi;
/** A full stop at the end belongs to the sentence. */
const CREDENTIAL = /[\d=_]|\.[^.]/;
const HOST = /^([a-z][a-z\d+.-]*:\/\/)(?:[^/?#]*@)?([^/?#]*)/i;

/** "token", "api_key" and "loginToken", but not "monkey". */
function namesSecret(name: string): boolean {
  const last = name.split(WORD_BORDER).at(-1)?.toLowerCase();
  return SECRET_WORDS.some((word) => word === last);
}

function maskAssigned(text: string): string {
  let masked = '';
  let done = 0;
  for (const { 0: head, 1: name = '', index } of text.matchAll(NAMED)) {
    if (index < done || !namesSecret(name)) continue;
    VALUE.lastIndex = index + head.length;
    const value = VALUE.exec(text);
    if (!value) continue;
    const quote = value[1] ?? '';
    masked += `${text.slice(done, value.index)}${quote}${MASK}${quote}`;
    done = value.index + value[0].length;
  }
  return masked + text.slice(done);
}

/** Free text that users may read: sentences stay whole, secrets don't. */
export function maskText(text: string): string {
  const assigned = maskAssigned(maskAddresses(text).replace(OTHER_ADDRESS, '$1…'));
  return maskLongRuns(
    assigned.replace(SCHEME, (whole, scheme: string, blank: string, run: string) =>
      CREDENTIAL.test(run) ? `${scheme}${blank}${MASK}` : whole,
    ),
  );
}

/** A route or an address without its user, its query and parts that may be secrets; the rest tells which call it was. */
export function maskRoute(route: string): string {
  const host = HOST.exec(route);
  const rest = route.slice(host?.[0].length ?? 0);
  const path = rest.split(/[?#]/, 1)[0] ?? '';
  const shown = path.split('/').map((part) => (part.length >= TOKEN_RUN || /[=@]/.test(part) ? MASK : part));
  return `${host ? `${host[1]}${host[2]}` : ''}${shown.join('/')}${path.length < rest.length ? '?…' : ''}`;
}

export const maskUrl = maskRoute;

/** A fault fit for the crash reporter. */
export function maskFault(fault: unknown): Error {
  const source = fault instanceof Error ? fault : new Error(typeof fault === 'string' ? fault : 'unknown fault');
  const masked = new Error(maskText(source.message));
  masked.name = source.name;
  if (source.stack) masked.stack = maskText(source.stack);
  return masked;
}

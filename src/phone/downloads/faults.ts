import type { StashFault, StashFaultCode } from './stash.types';

const NO_MESSAGE = '(no error message)';

const STATUS = /\bhttp(?:\/\d(?:\.\d)?)?[\s:]+([45]\d{2})(?![a-z0-9])/i;

/** The first rule that fits decides. */
const PHRASES: readonly [phrases: RegExp, code: StashFaultCode, message: string][] = [
  [
    /no space left|enospc|disk\s[\s\S]*full|not enough (?:free )?(?:space|storage)|sqlite_full/i,
    'storage-full',
    'The device is out of space',
  ],
  [/timed?\s?out/i, 'timeout', 'Connection timed out — server too slow or unreachable'],
  [/download interrupted|unexpected end of stream|premature/i, 'interrupted', 'The connection closed mid-file'],
  [/ssl|handshake|certificat|trust anchor/i, 'tls', 'TLS handshake or certificate rejected'],
  [
    /unable to resolve host|nodename nor servname|appears to be offline|network is unreachable|econnrefused|failed to connect|connection (?:refused|reset|abort)|econnreset|socket (?:is )?closed|network connection was lost/i,
    'network',
    'Network error — check your connection',
  ],
  [
    /eacces|eperm|permission denied|enoent|read-only|failed to (?:write|open|create)|i\/o error|\beio\b/i,
    'file-write',
    'Writing the file failed',
  ],
  [/cancell?ed/i, 'canceled-system', 'The OS cancelled the transfer'],
];

/** What media engines and networks of other systems say of a link that isn't taken any more. */
const STALE = /CoreMediaErrorDomain -(?:12660|12938)(?![a-z0-9])|NSURLErrorDomain -1013(?![a-z0-9])|\bforbidden\b/i;

function statusWords(status: number): [code: StashFaultCode, message: string] {
  if (status === 401 || status === 403) {
    return ['http-auth', `Access denied (HTTP ${status}) — the download link may have expired`];
  }
  if (status === 404 || status === 410) return ['http-not-found', `File not found on server (HTTP ${status})`];
  if (status >= 500) return ['http-server', `Server error (HTTP ${status}) — try again later`];
  return ['http-other', `Server rejected the download (HTTP ${status})`];
}

export function httpStashFailure(status: number): StashFault {
  const [code, message] = statusWords(status);
  return { code, message, detail: `HTTP ${status}` };
}

/** Reads the text with which a transfer failed. */
export function classifyStashError(text: string): StashFault {
  const detail = text || NO_MESSAGE;
  const status = STATUS.exec(text)?.[1];
  if (status) return { ...httpStashFailure(Number(status)), detail };
  const [, code, message] = PHRASES.find(([phrases]) => phrases.test(text)) ?? [];
  return code && message ? { code, message, detail } : { code: 'unknown', message: text || 'Transfer failed', detail };
}

export function nativeStashFailure(text: string, extra?: string): StashFault {
  const fault = classifyStashError(text);
  return extra ? { ...fault, detail: `${fault.detail} | ${extra}` } : fault;
}

/** Whether a new link may help. */
export const staleStashLink = ({ code, detail }: StashFault): boolean =>
  code === 'http-auth' || code === 'http-not-found' || STALE.test(detail);

const OWN_WORDS = {
  encrypted: 'The stream is encrypted',
  endless: 'The stream has no end yet',
  lost: 'The copy is no longer on the device',
} as const;

/** What the copier itself finds wrong. */
export function ownStashFailure(code: keyof typeof OWN_WORDS, detail = ''): StashFault {
  return { code, message: OWN_WORDS[code], detail };
}

/** An error that brings its fault along. */
export class StashFailure extends Error {
  readonly fault: StashFault;

  constructor(fault: StashFault) {
    super(fault.message);
    this.fault = fault;
  }
}

export function stashFaultOf(error: unknown): StashFault {
  if (error instanceof StashFailure) return error.fault;
  return classifyStashError(error instanceof Error ? error.message : String(error));
}

import { isRecord } from '../is-record';
import { maskText } from '../masks';
import { i18n } from '../texts/i18n';
import { DecodeFault, NotSettledFault, RefusedFault, StatusFault, WireGapFault } from './faults';

const GENERAL = 'qaq0i4dn';
const TIMED_OUT = 'qdtcaxsb';
const STATUS_TEXT: ReadonlyMap<number, string> = new Map([
  [400, 'qejhcqbt'],
  [401, 'qsdswvwr'],
  [402, 'q2wklcn1'],
  [403, 'q5tjmfr5'],
  [404, 'qculbrhy'],
  [408, TIMED_OUT],
  [429, 'q8x7yngc'],
]);
const NO_CONNECTION = /network request failed|failed to fetch|network error|connection/i;
/** Users must not see addresses or statuses. */
const TECHNICAL = /https?:\/\/|HTTP \d/i;
const MARKUP = /<\/?[a-z]/i;

/** The service's own explanation in a reply's body. */
export function bodyNote(body: string | null | undefined): string | null {
  if (!body) return null;
  let reply: unknown;
  try {
    reply = JSON.parse(body);
  } catch {
    return null;
  }
  if (!isRecord(reply)) return null;
  const { message, error } = reply;
  const note = typeof message === 'string' ? message : typeof error === 'string' ? error : '';
  const words = note.trim();
  return words && !MARKUP.test(words) ? maskText(words) : null;
}

/** Any fault as a sentence for the user. */
export function faultCopy(fault: unknown, fallback: string = i18n.t(GENERAL)): string {
  if (!(fault instanceof Error)) return fallback;
  if (fault instanceof NotSettledFault) return i18n.t('q99xng0w');
  if (fault instanceof DecodeFault) return i18n.t('qe1hmr46');
  if (fault instanceof RefusedFault) return bodyNote(fault.body) ?? fallback;
  if (fault instanceof StatusFault) {
    const known = STATUS_TEXT.get(fault.status) ?? (fault.status >= 500 ? 'qcnpgsr4' : GENERAL);
    return bodyNote(fault.body) ?? i18n.t(known);
  }
  if (fault instanceof WireGapFault) return fallback;
  if (fault.name === 'AbortError') return i18n.t(TIMED_OUT);
  if (NO_CONNECTION.test(fault.message)) return i18n.t('q6jnkowr');
  if (TECHNICAL.test(fault.message)) return fallback;
  return maskText(fault.message).trim() || fallback;
}

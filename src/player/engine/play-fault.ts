import { faultCopy, i18n, RefusedFault, StatusFault } from '@/foundation';

const NOT_AVAILABLE = 'q3q7jd24';
const FAILED = 'qddlor3f';
const LINK_RETRIES = 1;

/** A failed playback as the fault panel shows it. */
export interface PlayFault {
  note: string;
  canRetry: boolean;
}

const textFault = (key: string): PlayFault => ({ note: i18n.t(key), canRetry: true });

export function linkFault(error: unknown): PlayFault {
  if (!(error instanceof StatusFault)) return { note: faultCopy(error, i18n.t(FAILED)), canRetry: true };
  const gone = error.status === 404 || error.status === 410;
  const words = gone ? i18n.t(NOT_AVAILABLE) : faultCopy(error, i18n.t(FAILED));
  return { note: `${words} (${error.status})`, canRetry: error.status !== 402 && error.status !== 403 };
}

export const missingFault = (): PlayFault => textFault(NOT_AVAILABLE);
export const startFault = (): PlayFault => textFault(FAILED);
export const stoppedFault = (): PlayFault => textFault('qamw4d0v');
export const timeoutFault = (): PlayFault => textFault('qg29esgn');
export const frozenFault = (offline: boolean): PlayFault => textFault(offline ? 'qagxydg9' : 'qe124uey');
/** The stream's own server refused with this status. */
export const hostFault = (status: number): PlayFault => linkFault(new StatusFault(status, ''));

/** A link is asked for at most twice, and only once where asking again can't help. */
export function retriesLink(failureCount: number, error: unknown): boolean {
  if (failureCount >= LINK_RETRIES || error instanceof RefusedFault) return false;
  return !(error instanceof StatusFault && [401, 402, 403].includes(error.status));
}

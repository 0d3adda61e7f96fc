import { faultCopy, i18n, RefusedFault, StatusFault } from '@/foundation';
import { FAULT_COPY } from './copy';

const LINK_RETRIES = 1;

/** A failed playback as the fault panel shows it. */
export interface PlayFault {
  note: string;
  canRetry: boolean;
}

const textFault = (key: string): PlayFault => ({ note: i18n.t(key), canRetry: true });

export function linkFault(error: unknown): PlayFault {
  if (!(error instanceof StatusFault)) return { note: faultCopy(error, i18n.t(FAULT_COPY.failed)), canRetry: true };
  const gone = error.status === 404 || error.status === 410;
  const words = gone ? i18n.t(FAULT_COPY.notAvailable) : faultCopy(error, i18n.t(FAULT_COPY.failed));
  return { note: `${words} (${error.status})`, canRetry: error.status !== 402 && error.status !== 403 };
}

export const missingFault = (): PlayFault => textFault(FAULT_COPY.notAvailable);
export const startFault = (): PlayFault => textFault(FAULT_COPY.failed);
export const stoppedFault = (): PlayFault => textFault(FAULT_COPY.stopped);
export const timeoutFault = (): PlayFault => textFault(FAULT_COPY.timedOut);
export const frozenFault = (offline: boolean): PlayFault =>
  textFault(offline ? FAULT_COPY.frozenOffline : FAULT_COPY.frozen);
/** The stream's own server refused with this status. */
export const hostFault = (status: number): PlayFault => linkFault(new StatusFault(status, ''));

/** A link is asked for at most twice, and only once where asking again can't help. */
export function retriesLink(failureCount: number, error: unknown): boolean {
  if (failureCount >= LINK_RETRIES || error instanceof RefusedFault) return false;
  return !(error instanceof StatusFault && [401, 402, 403].includes(error.status));
}

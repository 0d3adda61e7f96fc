import { i18n } from '@/foundation';
import { raiseAlert } from '@/kit';
import { pinFailureCopy } from './copy';

/** Tells that a pin or an unpin failed, by the state from before it. */
export function notifyPinFailure(wasPinned: boolean): void {
  raiseAlert(i18n.t(pinFailureCopy(wasPinned)));
}

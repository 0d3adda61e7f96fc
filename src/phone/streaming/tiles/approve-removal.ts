import { PINS_COPY } from '@/features/pins/copy';
import { i18n } from '@/foundation';
import { requestApprove } from '@/kit';

/** Asks before something leaves a list of the viewer's. */
export function approveRemoval(titleKey: string, message: string, onApprove: () => void): void {
  requestApprove({
    title: i18n.t(titleKey),
    message,
    approveLabel: i18n.t(PINS_COPY.remove),
    destructive: true,
    onApprove,
  });
}

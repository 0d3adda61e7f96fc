import { i18n } from '@/foundation';
import { requestApprove } from '@/kit';
import { SIGHT_PREFS_COPY } from './copy';

export function askSignout(onSignout: () => void): void {
  requestApprove({
    title: i18n.t(SIGHT_PREFS_COPY.signOutTitle),
    message: i18n.t(SIGHT_PREFS_COPY.signOutMessage),
    approveLabel: i18n.t(SIGHT_PREFS_COPY.signOut),
    destructive: true,
    onApprove: onSignout,
  });
}

/** Asks twice: nothing brings the account back. The second question is red on every layout, the first where it says so. */
export function askErase(onErase: () => void, { redFirst = false } = {}): void {
  requestApprove({
    title: i18n.t(SIGHT_PREFS_COPY.eraseTitle),
    message: i18n.t(SIGHT_PREFS_COPY.eraseMessage),
    approveLabel: i18n.t(SIGHT_PREFS_COPY.eraseGoOn),
    destructive: redFirst,
    onApprove: () =>
      requestApprove({
        title: i18n.t(SIGHT_PREFS_COPY.eraseLastTitle),
        message: i18n.t(SIGHT_PREFS_COPY.eraseLastMessage),
        approveLabel: i18n.t(SIGHT_PREFS_COPY.erase),
        destructive: true,
        onApprove: onErase,
      }),
  });
}

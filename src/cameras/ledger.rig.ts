import { clearSightLedger, takeMemberSettings } from './ledger';

/** The lists as a member's backend would give them to a new device. */
export function replaceSightLedger(cameras: readonly object[], recordings: readonly object[]): void {
  clearSightLedger();
  takeMemberSettings({ cameras, recordings });
}

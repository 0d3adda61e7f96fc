import { useEffect } from 'react';
import { AppState } from 'react-native';
import { useLanguagePick } from '@/features/account/language-pick';
import { useUiLocale } from '@/features/account/ui-locale';
import { isUnplugged, useLatest, watchReach } from '@/foundation';
import { chooseSightsLanguage, sightsUnsent, useSightsLanguage, watchSightChanges } from './ledger';
import { syncMemberSettings } from './member-book';
import { useActiveMember, useMemberKit } from './member-hooks';

const SETTINGS_PUSH_DELAY_MS = 1200;

/** The list of languages, whose choice goes with the member to their other devices. */
export function useMemberLanguagePick() {
  const pick = useLanguagePick();
  const choose = (key: string) => {
    chooseSightsLanguage(key || null);
    pick.choose(key);
  };
  return { ...pick, choose };
}

/** Shows the member's language, also when it was chosen on another device. */
function useMemberLanguage(): void {
  const language = useSightsLanguage();
  const { current, setLanguage } = useUiLocale();
  useEffect(() => {
    if (language !== undefined && language !== current) setLanguage(language);
  }, [language, current, setLanguage]);
}

/**
 * Exchanges the settings when the mode opens, when the application comes back to the front or the line is back, and once
 * changes pause; a change that still waits goes at once when the member leaves.
 */
function useSettingsExchange(): void {
  const kit = useMemberKit();
  const username = useActiveMember().account?.username ?? null;
  const deviceLanguage = useLatest(useUiLocale().current);
  useEffect(() => {
    if (username === null) return undefined;
    let timer: ReturnType<typeof setTimeout> | null = null;
    const sync = () => {
      if (timer) clearTimeout(timer);
      timer = null;
      void syncMemberSettings(kit, username, () => deviceLanguage.current);
    };
    const wait = () => {
      if (timer) clearTimeout(timer);
      timer = setTimeout(sync, SETTINGS_PUSH_DELAY_MS);
    };
    const leaveChanges = watchSightChanges(wait);
    const leaveReach = watchReach(() => !isUnplugged() && sync());
    const front = AppState.addEventListener('change', (state) => state === 'active' && sync());
    // By then the sign-in that led here has been saved.
    if (sightsUnsent()) wait();
    else sync();
    return () => {
      leaveChanges();
      leaveReach();
      front.remove();
      if (timer) sync();
    };
  }, [kit, username, deviceLanguage]);
}

/** Keeps the member's settings in step with their backend, as long as they are signed in. */
export function usePrefsSync(): void {
  useMemberLanguage();
  useSettingsExchange();
}

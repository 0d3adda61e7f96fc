import { useEffect } from 'react';
import { useUiLocale } from '@/features/account/ui-locale';
import { admitToSights, sightsUnsent } from './ledger';
import { dropPendingLocale, sendMemberSettings } from './member-book';
import { useActiveMember, useMemberKit } from './member-hooks';

const SETTINGS_PUSH_DELAY_MS = 1200;

/** Applies the language that came with the member's settings. */
function usePendingLocale(): void {
  const { pendingLocale } = useActiveMember();
  const { current, setLanguage } = useUiLocale();
  useEffect(() => {
    if (pendingLocale === undefined) return;
    if (pendingLocale !== current) setLanguage(pendingLocale);
    dropPendingLocale();
  }, [pendingLocale, current, setLanguage]);
}

/** Sends the cameras once their changes pause; a change that still waits goes at once when the member leaves. */
function useSettingsPush(): void {
  const kit = useMemberKit();
  const username = useActiveMember().account?.username ?? null;
  const { current: language } = useUiLocale();
  useEffect(() => {
    if (username === null) return undefined;
    let timer: ReturnType<typeof setTimeout> | null = null;
    const push = () => {
      timer = null;
      if (sightsUnsent()) void sendMemberSettings(kit, language, username);
    };
    const wait = () => {
      if (!sightsUnsent()) return;
      if (timer) clearTimeout(timer);
      timer = setTimeout(push, SETTINGS_PUSH_DELAY_MS);
    };
    const remove = admitToSights(wait);
    wait();
    return () => {
      remove();
      if (!timer) return;
      clearTimeout(timer);
      push();
    };
  }, [kit, username, language]);
}

/** Keeps the member's settings in step with their backend, as long as they are signed in. */
export function usePrefsSync(): void {
  usePendingLocale();
  useSettingsPush();
}

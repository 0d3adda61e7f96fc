import { useCallback, useEffect, useSyncExternalStore } from 'react';
import { device } from '@/device';
import { applyUiLocale, makeBell } from '@/foundation';
import { useRoamViewer } from '@/state';

const UI_LANGUAGE_KEY = '@tarn/ui-language';

/** The device's own choice; null follows the device. */
let override: string | null = null;
let loaded = false;
let loading: Promise<void> | null = null;
/** The active viewer's choice; undefined while no viewer's screens are shown. */
let passChoice: string | null | undefined;
const bell = makeBell();

/** A viewer's choice wins over the device's, which holds again once the account has signed out. */
export function shownLocale(pass: string | null | undefined, own: string | null): string | null {
  return pass ?? own;
}

function turn(): void {
  if (loaded) applyUiLocale(shownLocale(passChoice, override));
  bell.ring();
}

function load(): Promise<void> {
  loading ??= device()
    .store.get(UI_LANGUAGE_KEY)
    .then((stored) => {
      // A choice made meanwhile is newer.
      if (!loaded) override = stored || null;
    })
    // Without the stored choice the device's own language stays.
    .catch(() => {})
    .then(() => {
      loaded = true;
      turn();
    });
  return loading;
}

/** Applies the device's own language choice once it has loaded. */
export function UiLocaleSync(): null {
  useEffect(() => {
    void load();
  }, []);
  return null;
}

/** Applies the viewer's choice for as long as the streaming host is there. */
export function PassLocaleSync(): null {
  const { prefs, hydrated } = useRoamViewer();
  const { uiLanguage } = prefs;
  useEffect(() => {
    if (!hydrated) return;
    passChoice = uiLanguage;
    turn();
  }, [hydrated, uiLanguage]);
  useEffect(
    () => () => {
      passChoice = undefined;
      turn();
    },
    [],
  );
  return null;
}

export function useUiLocale(): { current: string | null; setLanguage: (code: string | null) => void } {
  const current = useSyncExternalStore(bell.listen, () => override);
  const setLanguage = useCallback((code: string | null) => {
    override = code || null;
    loaded = true;
    turn();
    const { store } = device();
    // A choice that can't be stored still holds until the application ends.
    (code ? store.set(UI_LANGUAGE_KEY, code) : store.remove(UI_LANGUAGE_KEY)).catch(() => {});
  }, []);
  return { current, setLanguage };
}

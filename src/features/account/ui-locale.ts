import { useCallback, useEffect, useSyncExternalStore } from 'react';
import { device } from '@/device';
import { applyUiLocale, makeBell } from '@/foundation';

const UI_LANGUAGE_KEY = '@tarn/ui-language';

let choice: string | null = null;
let loading: Promise<void> | null = null;
const bell = makeBell();

function turn(next: string | null): void {
  choice = next;
  applyUiLocale(next);
  bell.ring();
}

function load(): Promise<void> {
  loading ??= device()
    .store.get(UI_LANGUAGE_KEY)
    .then((stored) => {
      if (stored) turn(stored);
    })
    // Without the stored choice the device's own language stays.
    .catch(() => {});
  return loading;
}

/** Applies the device's own language choice once it has loaded. */
export function UiLocaleSync(): null {
  useEffect(() => {
    void load();
  }, []);
  return null;
}

export function useUiLocale(): { current: string | null; setLanguage: (code: string | null) => void } {
  const current = useSyncExternalStore(bell.listen, () => choice);
  const setLanguage = useCallback((code: string | null) => {
    turn(code);
    const { store } = device();
    // A choice that can't be stored still holds until the application ends.
    (code ? store.set(UI_LANGUAGE_KEY, code) : store.remove(UI_LANGUAGE_KEY)).catch(() => {});
  }, []);
  return { current, setLanguage };
}

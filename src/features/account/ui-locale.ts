import { useCallback, useEffect, useSyncExternalStore } from 'react';
import { device } from '@/device';
import { applyUiLocale } from '@/foundation';

const UI_LANGUAGE_KEY = '@tarn/ui-language';

let choice: string | null = null;
let loading: Promise<void> | null = null;
const listeners = new Set<() => void>();

function turn(next: string | null): void {
  choice = next;
  applyUiLocale(next);
  for (const listener of [...listeners]) listener();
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

function watch(listener: () => void): () => void {
  listeners.add(listener);
  return () => listeners.delete(listener);
}

/** Applies the device's own language choice once it has loaded. */
export function UiLocaleSync(): null {
  useEffect(() => {
    void load();
  }, []);
  return null;
}

export function useUiLocale(): { current: string | null; setLanguage: (code: string | null) => void } {
  const current = useSyncExternalStore(watch, () => choice);
  const setLanguage = useCallback((code: string | null) => {
    turn(code);
    const { store } = device();
    // A choice that can't be stored still holds until the application ends.
    (code ? store.set(UI_LANGUAGE_KEY, code) : store.remove(UI_LANGUAGE_KEY)).catch(() => {});
  }, []);
  return { current, setLanguage };
}

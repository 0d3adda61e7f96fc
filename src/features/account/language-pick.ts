import { useMemo, useState } from 'react';
import { getUiLocaleOptions, useTexts } from '@/foundation';
import { useUiLocale } from './ui-locale';

/** The list from which a language is chosen: the device's own, or that of a choice which is kept elsewhere. */
export function useLanguagePick(elsewhere?: ReturnType<typeof useUiLocale>) {
  // Follows the language: its first option is translated.
  const t = useTexts();
  const own = useUiLocale();
  const { current, setLanguage } = elsewhere ?? own;
  const [open, setOpen] = useState(false);
  // biome-ignore lint/correctness/useExhaustiveDependencies: a new lookup tells of a new language
  const options = useMemo(() => getUiLocaleOptions().map(({ code, label }) => ({ key: code ?? '', label })), [t]);
  const selectedKey = current ?? '';
  return {
    open,
    show: () => setOpen(true),
    hide: () => setOpen(false),
    options,
    selectedKey,
    label: (options.find(({ key }) => key === selectedKey) ?? options[0])?.label ?? '',
    choose: (key: string) => {
      setLanguage(key || null);
      setOpen(false);
    },
  };
}

import { useMemo } from 'react';
import { useTextsLanguage } from './i18n';

/** Kept, because making one costs a television more than all else on a page of dates. */
const formats = new Map<string, Intl.DateTimeFormat>();

export function dateFormat(locale: string | undefined, style: Intl.DateTimeFormatOptions): Intl.DateTimeFormat {
  const key = JSON.stringify([locale, style]);
  let format = formats.get(key);
  if (!format) {
    try {
      format = new Intl.DateTimeFormat(locale, style);
    } catch {
      // The platform doesn't take the language; its own one still gives a date.
      format = new Intl.DateTimeFormat(undefined, style);
    }
    formats.set(key, format);
  }
  return format;
}

/** English has many forms of a date: a device that is set to one of them keeps it while English is read. */
function ownForm(language: string): string {
  const { locale } = dateFormat(undefined, {}).resolvedOptions();
  return locale.split('-')[0] === language ? locale : language;
}

/** Writes moments in the interface language. `style` must be a constant. */
export function useDateFormat(style: Intl.DateTimeFormatOptions): Intl.DateTimeFormat {
  const language = useTextsLanguage();
  return useMemo(() => dateFormat(ownForm(language), style), [language, style]);
}

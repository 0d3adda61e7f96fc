import { device } from '@/device';

/** The device's names of languages in the interface language, as far as it has them. */
export function platformNames(locale: string): (code: string) => string | undefined {
  return (code) => device().languageName(code, locale) ?? undefined;
}

/** Names languages as a menu does: with a capital, and a code without a name in capitals. */
export function languageNamer(locale: string): (code: string) => string {
  const nameOf = platformNames(locale);
  return (code) => {
    const name = nameOf(code);
    return name && name !== code ? name.charAt(0).toUpperCase() + name.slice(1) : code.toUpperCase();
  };
}

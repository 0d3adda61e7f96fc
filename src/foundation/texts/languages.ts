import { device } from '@/device';

/** Languages by code, with their names in lower case and their three-letter codes. */
const LANGUAGES: Readonly<Record<string, { names: string; long: string }>> = {
  en: { names: 'english', long: 'eng' },
  ru: { names: 'russian русский', long: 'rus' },
  es: { names: 'spanish español', long: 'spa' },
  pt: { names: 'portuguese português', long: 'por' },
  fr: { names: 'french français', long: 'fre fra' },
  de: { names: 'german deutsch', long: 'ger deu' },
  it: { names: 'italian italiano', long: 'ita' },
  ja: { names: 'japanese', long: 'jpn' },
  ko: { names: 'korean', long: 'kor' },
  zh: { names: 'chinese mandarin cantonese', long: 'chi zho cmn yue' },
  ar: { names: 'arabic', long: 'ara' },
  hi: { names: 'hindi', long: 'hin' },
  tr: { names: 'turkish', long: 'tur' },
  pl: { names: 'polish', long: 'pol' },
  uk: { names: 'ukrainian', long: 'ukr' },
  nl: { names: 'dutch', long: 'dut nld' },
  sv: { names: 'swedish', long: 'swe' },
  no: { names: 'norwegian', long: 'nor nob' },
  da: { names: 'danish', long: 'dan' },
  fi: { names: 'finnish', long: 'fin' },
  el: { names: 'greek', long: 'gre ell' },
  he: { names: 'hebrew', long: 'heb' },
  cs: { names: 'czech', long: 'cze ces' },
  hu: { names: 'hungarian', long: 'hun' },
  ro: { names: 'romanian', long: 'rum ron' },
  th: { names: 'thai', long: 'tha' },
  vi: { names: 'vietnamese', long: 'vie' },
  id: { names: 'indonesian', long: 'ind' },
  ms: { names: 'malay', long: 'may msa' },
  fa: { names: 'persian', long: 'per fas' },
  bg: { names: 'bulgarian', long: 'bul' },
  hr: { names: 'croatian', long: 'hrv' },
  sr: { names: 'serbian', long: 'srp' },
  sk: { names: 'slovak', long: 'slo slk' },
  sl: { names: 'slovenian', long: 'slv' },
  ca: { names: 'catalan', long: 'cat' },
};
const UNDETERMINED = ['und', 'unk', 'unknown', 'mis', 'mul', 'zxx', 'qaa', 'none'];

function codesBy(field: 'names' | 'long'): ReadonlyMap<string, string> {
  return new Map(
    Object.entries(LANGUAGES).flatMap(([code, language]) =>
      language[field].split(' ').map((word) => [word, code] as const),
    ),
  );
}

const BY_NAME = codesBy('names');
const BY_LONG = codesBy('long');

/** The code of a language's English or own name. */
export function namedLanguage(name: string): string | null {
  return BY_NAME.get(name.trim().toLowerCase()) ?? null;
}

/** One comparable code for a tag, a name or a three-letter code. */
export function langCode(text: string | null | undefined): string | null {
  const words = text?.trim().toLowerCase();
  if (!words) return null;
  const whole = BY_NAME.get(words);
  if (whole) return whole;
  const head = words.split(/[-_\s(]/, 1)[0] ?? '';
  if (UNDETERMINED.includes(head)) return null;
  const known = BY_NAME.get(head) ?? (/^[a-z]{2}$/.test(head) ? head : BY_LONG.get(head));
  return known ?? (/^[a-z]{3}$/.test(head) ? head : null);
}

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

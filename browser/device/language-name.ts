let named: { inLanguage: string; names: Intl.DisplayNames | null } | null = null;

function namesIn(inLanguage: string): Intl.DisplayNames | null {
  try {
    return new Intl.DisplayNames([inLanguage], { type: 'language' });
  } catch {
    // The browser doesn't know this language.
    return null;
  }
}

export function languageName(code: string, inLanguage: string): string | null {
  if (named?.inLanguage !== inLanguage) named = { inLanguage, names: namesIn(inLanguage) };
  try {
    return named.names?.of(code) ?? null;
  } catch {
    // Not a code that the browser can read.
    return null;
  }
}

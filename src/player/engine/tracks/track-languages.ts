import { langCode, languageNamer, namedLanguage } from '@/foundation';
import type { PlayerPrefs } from '@/state';

export { langCode, languageNamer };

const BRACKETED = /[[(]([^\])]+)[\])]/g;
const BARE_REGION = /^\s*[A-Za-z]{2}\s*$/;
const NOT_LETTERS = /\P{L}+/u;

interface NamedTrack {
  language: string | null;
  title: string | null;
}

/** The first language that the text names in plain words. */
function wordLanguage(text: string): string | null {
  for (const word of text.toLowerCase().split(NOT_LETTERS)) {
    const code = word && namedLanguage(word);
    if (code) return code;
  }
  return null;
}

/** A track's language by its tag, else by its title. */
export function trackLanguage({ language, title }: NamedTrack): string | null {
  const tagged = langCode(language);
  if (tagged || !title) return tagged;
  for (const bracket of title.matchAll(BRACKETED)) {
    const [, inside = ''] = bracket;
    // "English (UK)" names a region behind its language, not Ukrainian.
    if (BARE_REGION.test(inside) && wordLanguage(title.slice(0, bracket.index))) continue;
    const code = langCode(inside);
    if (code) return code;
  }
  return wordLanguage(title);
}

export function sameLanguage(one: string | null | undefined, other: string | null | undefined): boolean {
  const code = langCode(one);
  return code !== null && code === langCode(other);
}

/** The languages that a download keeps: the viewer's own and one more. */
export function stashLanguages(
  { voiceLanguage, scriptLanguage }: Pick<PlayerPrefs, 'voiceLanguage' | 'scriptLanguage'>,
  extra: string | null | undefined,
): { audio: string[]; captions: string[] } {
  const codes = (...tags: (string | null | undefined)[]) => [
    ...new Set(tags.map((tag) => langCode(tag)).filter((code) => code !== null)),
  ];
  return { audio: codes(voiceLanguage, extra), captions: codes(scriptLanguage, extra) };
}

import { langCode, languageNamer, namedLanguage } from '@/foundation';
import type { PlayerPrefs } from '@/state';

export { langCode, languageNamer };

const BRACKETED = /[[(]([^\])]+)[\])]/g;
const BARE_REGION = /^\s*[A-Za-z]{2}\s*$/;
const NOT_LETTERS = /\P{L}+/u;

/** All two-letter language codes, for the lists from which a viewer chooses. */
export const ISO_LANGUAGES: readonly string[] = (
  'aa ab ae af ak am an ar as av ay az ba be bg bi bm bn bo br bs ca ce ch co cr cs cu cv cy da de dv dz ee el en eo ' +
  'es et eu fa ff fi fj fo fr fy ga gd gl gn gu gv ha he hi ho hr ht hu hy hz ia id ie ig ii ik io is it iu ja jv ka kg ' +
  'ki kj kk kl km kn ko kr ks ku kv kw ky la lb lg li ln lo lt lu lv mg mh mi mk ml mn mr ms mt my na nb nd ne ng nl nn ' +
  'no nr nv ny oc oj om or os pa pi pl ps pt qu rm rn ro ru rw sa sc sd se sg si sk sl sm sn so sq sr ss st su sv sw ta ' +
  'te tg th ti tk tl tn to tr ts tt tw ty ug uk ur uz ve vi vo wa wo xh yi yo za zh zu'
).split(' ');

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

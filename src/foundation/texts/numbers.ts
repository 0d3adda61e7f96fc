import { FALLBACK, i18n } from './i18n';

const marks = new Map<string, string>();

function readMark(language: string): string {
  try {
    const mark = new Intl.NumberFormat(language).format(1.5).replace(/\d/g, '');
    return mark.length === 1 ? mark : '.';
  } catch {
    return '.'; // A language that the device can't write numbers in.
  }
}

export function decimalMark(language: string): string {
  const mark = marks.get(language) ?? readMark(language);
  marks.set(language, mark);
  return mark;
}

/** A number that is written with a decimal point, with the mark of the language that is shown. */
export function localNumber(written: number | string, language = i18n.language || FALLBACK): string {
  return `${written}`.replace('.', decimalMark(language));
}

import { localNumber } from './texts/numbers';

const PLACEHOLDERS = ['n/a', 'n,a', 'no info'];
const UNITS = [
  [1e3, 'K'],
  [1e6, 'M'],
  [1e9, 'B'],
] as const;

interface ScoreFacts {
  score: string;
  votes: string | null;
}

export function cleanLabel(text: string | null | undefined): string | null {
  const label = text?.trim();
  return label && !PLACEHOLDERS.includes(label.toLowerCase()) ? label : null;
}

/** A count in at most four characters, such as "1.5K". */
export function shortCount(n: number): string {
  if (Math.round(n) < 1000) return `${Math.round(n)}`;
  for (const [unit, letter] of UNITS) {
    const share = n / unit;
    const written = share < 10 ? share.toFixed(1).replace(/\.0$/, '') : `${Math.round(share)}`;
    if (Number(written) < 1000 || letter === 'B') return localNumber(written) + letter;
  }
  return `${n}`;
}

export function abbreviateCount(text: string | null | undefined): string | null {
  const label = cleanLabel(text);
  if (!label || !/^[\d,\s]+$/.test(label)) return label;
  const digits = label.replace(/[,\s]/g, '');
  return digits ? shortCount(Number(digits)) : label;
}

export function genresLabel(text: string | null | undefined): string | null {
  const genres = (text ?? '').split(',').map(cleanLabel).filter(Boolean);
  return genres.length > 0 ? genres.slice(0, 2).join(', ') : null;
}

export function scoreFacts(score: string | null | undefined, votes: string | null | undefined): ScoreFacts | null {
  const clean = cleanLabel(score);
  // Nobody has rated it yet.
  return clean === null || Number(clean) === 0 ? null : { score: clean, votes: abbreviateCount(votes) };
}

export function scoreLine(label: string, facts: ScoreFacts | null): string | null {
  return facts && `${label} ${localNumber(facts.score)}${facts.votes ? ` (${facts.votes})` : ''}`;
}

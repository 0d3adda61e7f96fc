import { localNumber } from '@/foundation';
import type { FindEra, FindFilters } from './filters';
import { type GenreChoice, toggleGenre } from './genres';

/** The filters that go up in steps, or take a value of the viewer's own. */
export const LADDERS = {
  score: { filter: 'minScore', steps: [0, 5, 6, 7, 8], sample: 7.5 },
  votes: { filter: 'minVotes', steps: [0, 1000, 10_000, 100_000], sample: 5000 },
} as const;
export const LADDER_FIELDS = ['score', 'votes'] as const;

export type LadderField = (typeof LADDER_FIELDS)[number];
export type TypedField = 'from' | 'to' | LadderField;

/** How many digits a box keeps. */
const TYPED_RULES: Record<TypedField, { whole: number; decimals: number }> = {
  from: { whole: 4, decimals: 0 },
  to: { whole: 4, decimals: 0 },
  score: { whole: 2, decimals: 1 },
  votes: { whole: 9, decimals: 0 },
};
const YEAR_DIGITS = 4;
const TOP_SCORE = 10;

/** What a filter panel edits until it is applied. */
export interface FilterDraft {
  picked: FindFilters;
  typed: Readonly<Record<TypedField, string>>;
  /** The ladder takes its typed value instead of a step. */
  owns: Readonly<Record<LadderField, boolean>>;
}

export type DraftAction =
  | { do: 'seed'; value: FindFilters; language: string }
  | { do: 'genre'; genre: GenreChoice }
  | { do: 'era'; era: FindEra }
  | { do: 'step'; field: LadderField; value: number }
  | { do: 'own'; field: LadderField }
  | { do: 'type'; field: TypedField; raw: string };

/** Keeps the digits that the field takes, and the first decimal mark as it was typed. */
export function tidyTyped(field: TypedField, raw: string): string {
  const { whole, decimals } = TYPED_RULES[field];
  const kept = raw.replace(/[^0-9.,]/g, '');
  const at = decimals > 0 ? kept.search(/[.,]/) : -1;
  const digits = (text: string) => text.replace(/[.,]/g, '');
  if (at < 0) return digits(kept).slice(0, whole);
  return kept.slice(0, at).slice(0, whole) + kept[at] + digits(kept.slice(at)).slice(0, decimals);
}

/** What can't be read is null for a year, and elsewhere 0, which is no limit. */
export function readTyped(field: 'from' | 'to', text: string): number | null;
export function readTyped(field: LadderField, text: string): number;
export function readTyped(field: TypedField, text: string): number | null {
  if (field === 'from' || field === 'to') return text.length === YEAR_DIGITS ? Number(text) : null;
  const value = Number(text.replace(',', '.')) || 0;
  return field === 'score' ? Math.min(TOP_SCORE, Math.max(0, value)) : value;
}

export function sampleText(field: LadderField, language: string): string {
  return localNumber(LADDERS[field].sample, language);
}

export function seedDraft(filters: FindFilters, language: string): FilterDraft {
  const own = (field: LadderField) => {
    const value = filters[LADDERS[field].filter];
    return LADDERS[field].steps.some((step) => step === value) ? '' : localNumber(value, language);
  };
  const [score, votes] = [own('score'), own('votes')];
  return {
    picked: filters,
    typed: { from: `${filters.yearFrom ?? ''}`, to: `${filters.yearTo ?? ''}`, score, votes },
    owns: { score: score !== '', votes: votes !== '' },
  };
}

export function draftStep(draft: FilterDraft, action: DraftAction): FilterDraft {
  const { picked, typed, owns } = draft;
  switch (action.do) {
    case 'seed':
      return seedDraft(action.value, action.language);
    case 'genre':
      return { ...draft, picked: { ...picked, categoryIds: toggleGenre(picked.categoryIds, action.genre) } };
    case 'era':
      return { ...draft, picked: { ...picked, era: action.era } };
    case 'step':
      return {
        ...draft,
        picked: { ...picked, [LADDERS[action.field].filter]: action.value },
        owns: { ...owns, [action.field]: false },
      };
    case 'own':
      return { ...draft, owns: { ...owns, [action.field]: true } };
    case 'type':
      return { ...draft, typed: { ...typed, [action.field]: tidyTyped(action.field, action.raw) } };
  }
}

export function settleDraft({ picked, typed, owns }: FilterDraft): FindFilters {
  const custom = picked.era === 'custom';
  return {
    ...picked,
    yearFrom: custom ? readTyped('from', typed.from) : null,
    yearTo: custom ? readTyped('to', typed.to) : null,
    minScore: owns.score ? readTyped('score', typed.score) : picked.minScore,
    minVotes: owns.votes ? readTyped('votes', typed.votes) : picked.minVotes,
  };
}

import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { type DraftAction, draftStep, type FilterDraft, seedDraft, settleDraft } from './filter-draft';
import { canFind, type FindFilters, filtersKey, narrowedCount, narrowing, OPEN_FILTERS } from './filters';
import { genreChoices, toggleGenre } from './genres';

beforeEach(() => vi.useFakeTimers({ now: new Date(2024, 5, 1) }));
afterEach(() => vi.useRealTimers());

const filters = (some: Partial<FindFilters>): FindFilters => ({ ...OPEN_FILTERS, ...some });
const custom = (yearFrom: number | null, yearTo: number | null) => filters({ era: 'custom', yearFrom, yearTo });

test.each<[string, FindFilters, string, number]>([
  ['nothing', OPEN_FILTERS, '', 0],
  ['years of another era', filters({ yearFrom: 1999 }), '', 0],
  ['this year', filters({ era: 'this' }), 'yearFrom:2024', 1],
  ['three years', filters({ era: '3y' }), 'yearFrom:2022', 1],
  ['five years', filters({ era: '5y' }), 'yearFrom:2020', 1],
  ['a period typed the wrong way round', custom(2010, 1990), 'yearFrom:1990;yearTo:2010', 1],
  ['a period with one end', custom(null, 1990), 'yearTo:1990', 1],
  ['a period without years', custom(null, null), '', 0],
  [
    'everything',
    { ...custom(1990, 1991), categoryIds: [12, 7, 3, 7], minScore: 7.5, minVotes: 1000 },
    'categoryIds:3,7,12;yearFrom:1990;yearTo:1991;minScore:7.5;minVotes:1000',
    4,
  ],
])('filters in force with %s', (_, given, key, count) => {
  expect([filtersKey(given), narrowedCount(given)]).toEqual([key, count]);
});

test('a search needs two letters or a filter', () => {
  expect([
    canFind(' a '),
    canFind(' ab'),
    canFind('', filters({ era: 'this' })),
    canFind('', custom(null, null)),
  ]).toEqual([false, true, true, false]);
});

const category = (id: number, name: string, isGenre: boolean) => ({
  id,
  name,
  isGenre,
  index: null,
  logo: null,
  banner: null,
});

test('a genre of films and series is one choice that picks both', () => {
  const films = [category(1, 'Drama', true), category(2, 'Kids', false), category(3, ' ', true)];
  const [drama, ...others] = genreChoices(films, undefined, [category(9, ' drama ', true)]);
  expect([drama, others]).toEqual([{ key: 'drama', label: 'Drama', categoryIds: [1, 9] }, []]);
  if (!drama) return;
  expect(toggleGenre([5, 1], drama)).toEqual([5, 1, 9]);
  expect(toggleGenre([5, 1, 9], drama)).toEqual([5]);
  expect(genreChoices([category(2, 'Kids', false)]).map(({ label }) => label)).toEqual(['Kids']);
});

const edit = (draft: FilterDraft, ...actions: DraftAction[]) => actions.reduce(draftStep, draft);
const type = (field: 'from' | 'to' | 'score' | 'votes', raw: string): DraftAction => ({ do: 'type', field, raw });

test.each([
  ['from', '19a99', '1999', { yearFrom: 1999 }],
  ['from', '199', '199', { yearFrom: null }],
  ['to', '20245', '2024', { yearTo: 2024 }],
  ['score', '7,55', '7,5', { minScore: 7.5 }],
  ['score', '123', '12', { minScore: 10 }],
  ['score', '.5', '.5', { minScore: 0.5 }],
  ['score', ',', ',', { minScore: 0 }],
  ['votes', '1.000', '1000', { minVotes: 1000 }],
  ['votes', '', '', { minVotes: 0 }],
] as const)('typing in the box "%s": %s is shown as %s', (field, raw, shown, applied) => {
  const own: DraftAction = field === 'score' || field === 'votes' ? { do: 'own', field } : { do: 'era', era: 'custom' };
  const draft = edit(seedDraft(OPEN_FILTERS, 'en'), own, type(field, raw));
  expect(draft.typed[field]).toBe(shown);
  expect(settleDraft(draft)).toMatchObject(applied);
});

test("applied values come back as steps or as the viewer's own, written as in the viewer's language", () => {
  const draft = seedDraft(filters({ minScore: 7.5, minVotes: 1000 }), 'de');
  expect([draft.owns, draft.typed.score, draft.typed.votes]).toEqual([{ score: true, votes: false }, '7,5', '']);
  const stepped = edit(draft, { do: 'step', field: 'score', value: 6 });
  expect(settleDraft(stepped)).toMatchObject({ minScore: 6, minVotes: 1000 });
  expect(settleDraft(edit(stepped, { do: 'own', field: 'score' })).minScore).toBe(7.5);
});

test('typed years count only for a custom period', () => {
  const draft = edit(seedDraft(OPEN_FILTERS, 'en'), { do: 'era', era: 'custom' }, type('from', '1999'));
  expect(narrowing(settleDraft(draft))).toEqual({ yearFrom: 1999 });
  expect(settleDraft(edit(draft, { do: 'era', era: '3y' }))).toMatchObject({ era: '3y', yearFrom: null });
});

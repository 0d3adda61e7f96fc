import { expect, test } from 'vitest';
import { childIds, mainCategories, subCategoryMenu } from './categories';
import { asksForCategory, landingCategory } from './category-choice';

const part = (id: number) => ({ id, name: `Part ${id}`, order: id });
const news = { id: 1, subCategories: [part(7), part(8)] };

test('a category that stands under another one is no main one', () => {
  const categories = [news, { id: 7, subCategories: [] }, { id: 0, subCategories: [] }];
  expect(mainCategories(categories, childIds(categories)).map(({ id }) => id)).toEqual([1, 0]);
});

test.each([
  ['nothing picked yet', undefined, 7, false],
  ['the second one', 8, 8, true],
  ['all of them', null, null, true],
  ['one that is gone', 99, 7, false],
])('chips of a category: %s', (_, picked, selected, isUserChoice) => {
  const menu = subCategoryMenu(news, picked, 'All');
  expect(menu).toMatchObject({ selected, isUserChoice });
  expect(menu?.chips.map(({ label }) => label)).toEqual(['Part 7', 'Part 8', 'All']);
});

test('a category without parts has no chips', () => {
  expect(subCategoryMenu({ subCategories: [] }, null, 'All')).toBeNull();
});

test.each([
  ['the choice of this visit, offered or not', { picked: 9, saved: 2 }, 9],
  ['the saved one', { saved: 2 }, 2],
  ['all, when the saved one is gone', { saved: 5 }, 'all'],
  ['the first, where a page needs one', { fallback: 'first' }, 1],
  ['all, when there is no first', { fallback: 'first', available: [] }, 'all'],
] as const)('a page opens on %s', (_, state, choice) => {
  expect(landingCategory({ available: [1, 2], saved: null, picked: null, fallback: 'all', ...state })).toBe(choice);
});

test('a default is asked for only when there surely is none and one can be chosen', () => {
  const asks = { hydrated: true, saved: null, available: [1], dismissed: false };
  expect(asksForCategory(asks)).toBe(true);
  for (const state of [{ hydrated: false }, { saved: 0 }, { available: [] }, { dismissed: true }])
    expect(asksForCategory({ ...asks, ...state })).toBe(false);
});

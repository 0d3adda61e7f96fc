import type { StationCategory, SubCategory } from './records.types';

/** The ids of categories that stand under another one. */
export function childIds(categories: readonly Pick<StationCategory, 'subCategories'>[]): ReadonlySet<number> {
  return new Set(categories.flatMap(({ subCategories }) => subCategories.map(({ id }) => id)));
}

export function mainCategories<Category extends { id: number }>(
  categories: readonly Category[],
  children: ReadonlySet<number>,
): Category[] {
  return categories.filter(({ id }) => !children.has(id));
}

export interface SubCategoryMenu {
  /** The last one stands for all and has no id. */
  chips: readonly { id: number | null; label: string }[];
  selected: number | null;
  isUserChoice: boolean;
}

/** `picked` is undefined before the viewer has picked anything here; null is the choice of all. */
export function subCategoryMenu(
  category: { subCategories: readonly SubCategory[] } | null | undefined,
  picked: number | null | undefined,
  allLabel: string,
): SubCategoryMenu | null {
  const [first, ...others] = category?.subCategories ?? [];
  if (!first) return null;
  const chips = [...[first, ...others].map(({ id, name }) => ({ id, label: name })), { id: null, label: allLabel }];
  const isUserChoice = picked !== undefined && chips.some(({ id }) => id === picked);
  return { chips, selected: isUserChoice ? picked : first.id, isUserChoice };
}

/** The sub-category to ask the service for. */
export function stationFilter(menu: SubCategoryMenu | null): number | null {
  return menu?.selected ?? null;
}

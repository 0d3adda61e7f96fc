interface Category {
  id: number;
}

export type Picks = readonly number[];

/** One category shown or hidden among all that there are, or all of them shown. It can wait on the device. */
export type PickStep = { among: Picks; id: number; on: boolean } | 'all';

export const NO_PICKS: Picks = [];

/** Everything when nothing is picked, or nothing that is picked is there. */
export function pickedCategories<Item extends Category>(categories: readonly Item[], picks: Picks): Item[] {
  const picked = categories.filter(({ id }) => picks.includes(id));
  return picked.length > 0 ? picked : [...categories];
}

/** A selection of everything is no selection, so that new categories show too. */
export function withPick(picks: Picks, step: PickStep): Picks {
  if (step === 'all') return NO_PICKS;
  const { among, id, on } = step;
  const shown = pickedCategories(
    among.map((one) => ({ id: one })),
    picks,
  ).map((category) => category.id);
  const next = among.filter((one) => (one === id ? on : shown.includes(one)));
  return next.length === among.length ? NO_PICKS : next;
}

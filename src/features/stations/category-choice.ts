/** A category's id, or the choice of them all. */
export type CategoryChoice = number | 'all';

export interface Landing {
  available: readonly number[];
  saved: number | null;
  /** The choice made on this visit of the page. */
  picked: CategoryChoice | null;
  fallback: 'all' | 'first';
}

/** The category that a page shows. */
export function landingCategory({ available, saved, picked, fallback }: Landing): CategoryChoice {
  if (picked !== null) return picked;
  if (saved !== null && available.includes(saved)) return saved;
  return fallback === 'all' ? 'all' : (available[0] ?? 'all');
}

/** Whether the viewer is asked for a default: once on each visit, and only when there surely is none. */
export function asksForCategory(state: {
  hydrated: boolean;
  saved: number | null;
  available: readonly number[];
  dismissed: boolean;
}): boolean {
  return state.hydrated && state.saved === null && state.available.length > 0 && !state.dismissed;
}

/** Choosing the default again clears it. */
export function toggledCategory(saved: number | null, id: number): number | null {
  return id === saved ? null : id;
}

/** What the account knows goes before what the device kept. */
export function savedCategory(synced: number | null, legacy: number | null): number | null {
  return synced ?? legacy;
}

/** The device's category, when it has to move into the account's preferences. */
export function categoryToMove(state: {
  roamReady: boolean;
  roam: number | null;
  legacyHydrated: boolean;
  legacy: number | null;
}): number | null {
  return state.roamReady && state.legacyHydrated && state.roam === null ? state.legacy : null;
}

import { useCallback, useMemo, useSyncExternalStore } from 'react';
import { makeBell } from '@/foundation';
import { useActiveViewer } from '@/state';

export type PickKind = 'reels' | 'sagas' | 'stations';

/** Picked category ids by viewer and kind; the viewer's settings will keep them once profiles are built. */
const kept = new Map<string, readonly number[]>();
const bell = makeBell();
const NO_PICKS: readonly number[] = [];

export function usePickSelection(kind: PickKind): {
  picks: readonly number[];
  setPicks: (picks: readonly number[]) => void;
} {
  const { viewer } = useActiveViewer();
  const key = `${viewer ?? '-'}:${kind}`;
  const picks = useSyncExternalStore(bell.listen, () => kept.get(key) ?? NO_PICKS);
  const setPicks = useCallback(
    (next: readonly number[]) => {
      kept.set(key, next);
      bell.ring();
    },
    [key],
  );
  return { picks, setPicks };
}

/** Everything when nothing is picked, or nothing that is picked is there. */
export function pickedCategories<Category extends { id: number }>(
  categories: readonly Category[],
  picks: readonly number[],
): Category[] {
  const picked = categories.filter(({ id }) => picks.includes(id));
  return picked.length > 0 ? picked : [...categories];
}

export function useCategoryPicks<Category extends { id: number }>(kind: PickKind, categories: readonly Category[]) {
  const { picks, setPicks } = usePickSelection(kind);
  const shown = useMemo(() => pickedCategories(categories, picks), [categories, picks]);
  const on = useMemo(() => new Set(shown.map(({ id }) => id)), [shown]);
  const onKeys = useMemo(() => new Set(shown.map(({ id }) => `${id}`)), [shown]);
  const toggle = useCallback(
    (id: number) => {
      const next = categories.map((category) => category.id).filter((one) => (one === id) !== on.has(one));
      // A selection of everything is no selection, so that new categories show too.
      setPicks(next.length === categories.length ? [] : next);
    },
    [categories, on, setPicks],
  );
  const toggleKey = useCallback((key: string) => toggle(Number(key)), [toggle]);
  return { shown, on, onKeys, toggle, toggleKey };
}

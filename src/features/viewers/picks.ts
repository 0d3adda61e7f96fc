import { useCallback, useMemo, useSyncExternalStore } from 'react';
import { useLatest } from '@/foundation';
import { useLocalPrefs } from '@/state';
import { rosterSettings, useViewers } from './queries';
import { settingsDesk } from './settings-desk';
import { useSettingsLine, useSettingsOwner } from './settings-line';

const PICK_FIELD = { reels: 'reelShelves', stations: 'liveShelves', events: 'eventShelves' } as const;

/** Picks of series stay on the device; the service keeps the others for the viewer. */
export type PickKind = keyof typeof PICK_FIELD | 'sagas';

type Picks = readonly number[];
/** Made again on the newest picks: another device may have changed them meanwhile. */
type PickChange = (picks: Picks) => Picks;
interface Category {
  id: number;
}

const NO_PICKS: Picks = [];

/** Everything when nothing is picked, or nothing that is picked is there. */
export function pickedCategories<Item extends Category>(categories: readonly Item[], picks: Picks): Item[] {
  const picked = categories.filter(({ id }) => picks.includes(id));
  return picked.length > 0 ? picked : [...categories];
}

/** A selection of everything is no selection, so that new categories show too. */
function withPick(categories: readonly Category[], picks: Picks, id: number, on: boolean): Picks {
  const shown = new Set(pickedCategories(categories, picks).map((category) => category.id));
  const next = categories.map((category) => category.id).filter((one) => (one === id ? on : shown.has(one)));
  return next.length === categories.length ? NO_PICKS : next;
}

export function usePickSelection(kind: PickKind): { picks: Picks; changePicks: (change: PickChange) => void } {
  const owner = useSettingsOwner();
  const { data: roster } = useViewers();
  const { prefs, setLocalPrefs } = useLocalPrefs();
  const line = useSettingsLine();
  const waiting = useSyncExternalStore(settingsDesk.subscribe, settingsDesk.waiting);
  const settings = rosterSettings(roster, owner?.viewer ?? null);
  // biome-ignore lint/correctness/useExhaustiveDependencies: what waits for the service changes the settings too
  const picks = useMemo(() => {
    if (kind === 'sagas') return prefs.sagaPicks;
    return (owner && settingsDesk.ahead(owner, settings)[PICK_FIELD[kind]]) ?? NO_PICKS;
  }, [kind, prefs.sagaPicks, owner, settings, waiting]);

  const latest = useLatest(picks);
  const changePicks = useCallback(
    (change: PickChange) => {
      if (kind === 'sagas') void setLocalPrefs({ sagaPicks: [...change(latest.current)] });
      else if (owner) {
        const field = PICK_FIELD[kind];
        settingsDesk.change(owner, (known) => ({ [field]: change(known[field] ?? NO_PICKS) }), line);
      }
    },
    [kind, owner, line, latest, setLocalPrefs],
  );
  return { picks, changePicks };
}

export function useCategoryPicks<Item extends Category>(kind: PickKind, categories: readonly Item[]) {
  const { picks, changePicks } = usePickSelection(kind);
  const shown = useMemo(() => pickedCategories(categories, picks), [categories, picks]);
  const on = useMemo(() => new Set(shown.map(({ id }) => id)), [shown]);
  const onKeys = useMemo(() => new Set(shown.map(({ id }) => `${id}`)), [shown]);
  const toggle = useCallback(
    (id: number) => {
      const turnsOn = !on.has(id);
      if (categories.some((category) => category.id === id))
        changePicks((known) => withPick(categories, known, id, turnsOn));
    },
    [categories, on, changePicks],
  );
  const toggleKey = useCallback((key: string) => toggle(Number(key)), [toggle]);
  /** For a category that is opened: hidden, it wouldn't stay open. */
  const reveal = useCallback(
    (key: string) => {
      const hidden = categories.find(({ id }) => `${id}` === key && !on.has(id));
      if (hidden) toggle(hidden.id);
    },
    [categories, on, toggle],
  );
  const showAll = useCallback(() => changePicks(() => NO_PICKS), [changePicks]);
  return { shown, on, onKeys, toggle, toggleKey, reveal, showAll };
}

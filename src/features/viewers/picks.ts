import { useCallback, useEffect, useMemo, useSyncExternalStore } from 'react';
import { makeBell, useLatest } from '@/foundation';
import { type TimerPair, useLocalPrefs, wallTimers } from '@/state';
import { rosterSettings, useViewers } from './queries';
import type { ViewerSettings } from './records.types';
import { type SettingsOwner, sameOwner, settingsDesk } from './settings-desk';
import { useSettingsLine, useSettingsOwner } from './settings-line';

const PICK_FIELD = { reels: 'reelShelves', stations: 'liveShelves', events: 'eventShelves' } as const;
const PICK_SAVE_MS = 600;

/** Picks of series stay on the device; the service keeps the others for the viewer. */
type HostPickKind = keyof typeof PICK_FIELD;
export type PickKind = HostPickKind | 'sagas';

type Picks = readonly number[];
type Overrides = Partial<Record<HostPickKind, Picks>>;
type PickChange = Pick<ViewerSettings, (typeof PICK_FIELD)[HostPickKind]>;
interface Category {
  id: number;
}

const NO_PICKS: Picks = [];
const NO_OVERRIDES: Overrides = {};

export const isHostPick = (kind: PickKind): kind is HostPickKind => kind !== 'sagas';

/** Everything when nothing is picked, or nothing that is picked is there. */
export function pickedCategories<Item extends Category>(categories: readonly Item[], picks: Picks): Item[] {
  const picked = categories.filter(({ id }) => picks.includes(id));
  return picked.length > 0 ? picked : [...categories];
}

/** A selection of everything is no selection, so that new categories show too. */
export function togglePick(categories: readonly Category[], picks: Picks, id: number): number[] {
  if (!categories.some((category) => category.id === id)) return [...picks];
  const shown = new Set(pickedCategories(categories, picks).map((category) => category.id));
  const next = categories.map((category) => category.id).filter((one) => (one === id) !== shown.has(one));
  return next.length === categories.length ? [] : next;
}

/** What was picked in this process by one viewer, ahead of the service's own record. */
export class CategoryPicksStore {
  readonly #timers: TimerPair;
  readonly #bell = makeBell();
  #overrides = NO_OVERRIDES;
  #owner: SettingsOwner | null = null;
  #timer: ReturnType<TimerPair['set']> | null = null;
  #pending: (() => void) | null = null;

  constructor(timers: TimerPair = wallTimers) {
    this.#timers = timers;
  }

  readonly subscribe = this.#bell.listen;
  readonly peek = (): Overrides => this.#overrides;

  /** What the last viewer picked is saved at once, for that viewer. */
  adopt(owner: SettingsOwner | null): void {
    if (sameOwner(owner, this.#owner)) return;
    this.flush();
    this.#owner = owner;
    this.#overrides = NO_OVERRIDES;
    this.#bell.ring();
  }

  /** Another owner sees nothing of it, not even in the frame before the store is adopted. */
  selection(owner: SettingsOwner | null, kind: HostPickKind, settings: ViewerSettings | null): Picks {
    const own = sameOwner(owner, this.#owner) ? this.#overrides[kind] : undefined;
    return own ?? settings?.[PICK_FIELD[kind]] ?? NO_PICKS;
  }

  /** `write` gets all three lists, 600 ms after the last choice. */
  choose(
    owner: SettingsOwner,
    kind: HostPickKind,
    ids: Picks,
    read: (viewer: number) => ViewerSettings | null,
    write: (owner: SettingsOwner, change: PickChange) => void,
  ): void {
    this.adopt(owner);
    this.#overrides = { ...this.#overrides, [kind]: [...ids] };
    this.#bell.ring();
    if (this.#timer !== null) this.#timers.clear(this.#timer);
    this.#pending = () => {
      const settings = read(owner.viewer);
      write(owner, {
        reelShelves: this.selection(owner, 'reels', settings),
        liveShelves: this.selection(owner, 'stations', settings),
        eventShelves: this.selection(owner, 'events', settings),
      });
    };
    this.#timer = this.#timers.set(() => this.flush(), PICK_SAVE_MS);
  }

  /** Runs the save that waits. */
  flush(): void {
    const pending = this.#pending;
    if (this.#timer !== null) this.#timers.clear(this.#timer);
    this.#timer = null;
    this.#pending = null;
    pending?.();
  }
}

const categoryPicks = new CategoryPicksStore();

export function usePickSelection(kind: PickKind): { picks: Picks; setPicks: (picks: Picks) => void } {
  const owner = useSettingsOwner();
  const { data: roster } = useViewers();
  const { prefs, setLocalPrefs } = useLocalPrefs();
  const line = useSettingsLine();
  useSyncExternalStore(categoryPicks.subscribe, categoryPicks.peek);
  useEffect(() => categoryPicks.adopt(owner), [owner]);

  const latestRoster = useLatest(roster);
  const setPicks = useCallback(
    (ids: Picks) => {
      if (!isHostPick(kind)) void setLocalPrefs({ sagaPicks: [...ids] });
      else if (owner) {
        // The save outlives the page that asked for it.
        const read = (viewer: number) => rosterSettings(latestRoster.current, viewer);
        categoryPicks.choose(owner, kind, ids, read, (whose, change) => void settingsDesk.write(whose, change, line));
      }
    },
    [kind, owner, line, latestRoster, setLocalPrefs],
  );
  const picks = isHostPick(kind)
    ? categoryPicks.selection(owner, kind, rosterSettings(roster, owner?.viewer ?? null))
    : prefs.sagaPicks;
  return { picks, setPicks };
}

export function useCategoryPicks<Item extends Category>(kind: PickKind, categories: readonly Item[]) {
  const { picks, setPicks } = usePickSelection(kind);
  const shown = useMemo(() => pickedCategories(categories, picks), [categories, picks]);
  const on = useMemo(() => new Set(shown.map(({ id }) => id)), [shown]);
  const onKeys = useMemo(() => new Set(shown.map(({ id }) => `${id}`)), [shown]);
  const toggle = useCallback(
    (id: number) => setPicks(togglePick(categories, picks, id)),
    [categories, picks, setPicks],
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
  const showAll = useCallback(() => setPicks(NO_PICKS), [setPicks]);
  return { shown, on, onKeys, toggle, toggleKey, reveal, showAll };
}

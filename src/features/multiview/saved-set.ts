import { useMemo } from 'react';
import { fewPlayers, useLatest } from '@/foundation';
import {
  type LocalPrefsStore,
  localPrefs,
  type MultiviewSlot,
  multiviewHolder,
  multiviewSlotKey,
  type PassFrame,
  useActiveViewer,
  useLocalPrefs,
  usePassFrame,
} from '@/state';
import { multiviewCap } from './caps';
import type { TileMode } from './layout';
import {
  type AddResult,
  addTile,
  orderTiles,
  removeTile,
  replaceTile,
  type SetChange,
  setTrimmed,
  shownIds,
  swapTiles,
  type TileIds,
  tileIds,
} from './tile-set';

const EMPTY_SLOT: MultiviewSlot = { ids: [], mode: 'grid', at: 0 };

export function slotKeyFor(pass: PassFrame | null, viewer: number | null): string | null {
  return pass && viewer !== null ? multiviewSlotKey(multiviewHolder(pass.hosts.mainApi, pass.username), viewer) : null;
}

export function readSlot(store: LocalPrefsStore, key: string | null): MultiviewSlot {
  return (key !== null && store.hydrated() && store.peek().multiview[key]) || EMPTY_SLOT;
}

/** A set is written only when it is loaded and changes. */
function writeSlot(
  store: LocalPrefsStore,
  key: string | null,
  update: (slot: MultiviewSlot) => Omit<MultiviewSlot, 'at'> | null,
  at: number,
): boolean {
  if (key === null || !store.hydrated()) return false;
  const next = update(readSlot(store, key));
  if (!next) return false;
  void store.set({ multiview: { ...store.peek().multiview, [key]: { ...next, at } } });
  return true;
}

interface SlotActions {
  /** Null when there is no set to look at yet. */
  add: (id: string) => AddResult | null;
  remove: (id: string) => boolean;
  replace: (index: number, id: string) => boolean;
  swap: (one: string, other: string) => boolean;
  order: (ids: TileIds) => boolean;
  setMode: (mode: TileMode) => boolean;
}

/** Key and cap are read at each call, so that the actions follow the viewer. */
export function slotActions(
  store: LocalPrefsStore,
  readKey: () => string | null,
  readCap: () => number,
  now: () => number = Date.now,
): SlotActions {
  const change = (step: (ids: TileIds, cap: number) => SetChange) =>
    writeSlot(
      store,
      readKey(),
      ({ ids, mode }) => {
        const next = step(ids, readCap());
        return next.changed ? { ids: next.ids, mode } : null;
      },
      now(),
    );
  return {
    add: (id) => {
      let result: AddResult | null = null;
      change((ids, cap) => {
        const next = addTile(ids, id, cap);
        result = next.result;
        return next;
      });
      return result;
    },
    remove: (id) => change((ids, cap) => removeTile(ids, id, cap)),
    replace: (index, id) => change((ids, cap) => replaceTile(ids, index, id, cap)),
    swap: (one, other) => change((ids, cap) => swapTiles(ids, one, other, cap)),
    order: (order) => change((ids, cap) => orderTiles(ids, order, cap)),
    setMode: (mode) =>
      writeSlot(store, readKey(), (slot) => (slot.mode === mode ? null : { ids: tileIds(slot.ids), mode }), now()),
  };
}

export interface MultiviewSet extends SlotActions {
  hydrated: boolean;
  saved: TileIds;
  /** The tiles that this device shows. */
  ids: TileIds;
  mode: TileMode;
  cap: number;
  /** More is saved than this device shows. */
  trimmed: boolean;
}

/** The saved tiles of the active viewer. */
export function useMultiviewSet(): MultiviewSet {
  const key = slotKeyFor(usePassFrame(), useActiveViewer().viewer);
  const { prefs, hydrated } = useLocalPrefs();
  const cap = multiviewCap(fewPlayers());
  const latest = useLatest({ key, cap });
  const actions = useMemo(
    () =>
      slotActions(
        localPrefs,
        () => latest.current.key,
        () => latest.current.cap,
      ),
    [latest],
  );
  const slot = (hydrated && key !== null && prefs.multiview[key]) || EMPTY_SLOT;
  return useMemo(
    () => ({
      ...actions,
      hydrated,
      saved: slot.ids,
      ids: shownIds(slot.ids, cap),
      mode: slot.mode,
      cap,
      trimmed: setTrimmed(slot.ids, cap),
    }),
    [actions, hydrated, slot, cap],
  );
}

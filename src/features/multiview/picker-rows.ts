import { clampTiles } from './caps';
import { shownIds, type TileIds } from './tile-set';

export interface PickerRow<Station> {
  station: Station;
  /** Its tile is shown. */
  added: boolean;
  /** There is no room for it. */
  disabled: boolean;
}

export type PickerAction = 'replace' | 'remove' | 'none' | 'add';

/** One row a station, although a list may name it twice. */
export function pickerRows<Station extends { id: string | number }>(
  stations: readonly Station[],
  list: TileIds,
  cap: number,
  replacing = false,
): PickerRow<Station>[] {
  const shown = shownIds(list, cap);
  const full = shown.length >= clampTiles(cap);
  const seen = new Set(['']);
  return stations.flatMap((station) => {
    const id = `${station.id}`;
    if (seen.has(id)) return [];
    seen.add(id);
    const added = shown.includes(id);
    return { station, added, disabled: !replacing && !added && full };
  });
}

export function pickerAction({ added, disabled }: PickerRow<unknown>, replacing = false): PickerAction {
  if (replacing) return 'replace';
  if (added) return 'remove';
  return disabled ? 'none' : 'add';
}

import type { CardKind } from '@/features/catalogue/records.types';
import type { DoorState } from '@/features/catalogue/station-door';
import { confirmsUnpin, type HubPlace, hubActions, hubMenu, type MenuEntry } from '@/features/pins/card-menu';

/** Where a card lies; "find" is a search. */
export type TilePlace = HubPlace | 'find';

/** A station has a menu, everything else only its pin. */
export function tileLongPress(kind: CardKind): 'menu' | 'flip' {
  return kind === 'station' ? 'menu' : 'flip';
}

/** Recent stations are dropped from their menu. */
export function showsDropBadge(place: TilePlace): boolean {
  return place !== 'find' && place !== 'stations' && hubActions(place).includes('drop-recent');
}

export function unpinNeedsApproval(place: TilePlace, pinned: boolean): boolean {
  return place !== 'find' && pinned && confirmsUnpin(place);
}

export function stationMenu(
  place: TilePlace,
  pinned: boolean,
  launchLabel: string,
  door: DoorState | null,
): MenuEntry[] {
  return hubMenu(place === 'find' ? ['pin'] : hubActions(place), pinned, launchLabel, door);
}

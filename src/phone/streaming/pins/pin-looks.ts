import type { CardKind } from '@/features/catalogue/records.types';
import { PIN_PICKS, type PinPick } from '@/features/pins/shelves';
import type { ArtShape } from '@/kit';
import { SHELF_CARD } from '../reels/layout';

export const PIN_RAIL_CARD = SHELF_CARD;
export const PIN_STATION_CARD = { width: 160, height: 90 } as const;

/** Stations lie two by two. */
export function pinGridLayout(kind: CardKind): { columns: number; shape: ArtShape } {
  return kind === 'station' ? { columns: 2, shape: 'wide' } : { columns: 3, shape: 'cover' };
}

export function pinRailCard(kind: CardKind): { width: number; height: number } {
  return kind === 'station' ? PIN_STATION_CARD : PIN_RAIL_CARD;
}

export function asPinPick(key: string): PinPick | null {
  return PIN_PICKS.find((pick) => pick === key) ?? null;
}

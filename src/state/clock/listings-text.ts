import { useLocalPrefs } from '../prefs/local-prefs';

/** The size at which the listings are drawn unscaled. */
export const LISTINGS_TEXT_BASE = 18;

const isSize = (size: number) => Number.isFinite(size) && size > 0;

/** The offered size that a stored one belongs to. */
export function listingsTextBucket(size: number): 14 | 18 | 24 {
  if (!isSize(size)) return LISTINGS_TEXT_BASE;
  if (size <= 14) return 14;
  return size <= 18 ? 18 : 24;
}

export function listingsTextScale(size: number): number {
  return isSize(size) ? size / LISTINGS_TEXT_BASE : 1;
}

export function useListingsTextScale(): number {
  return listingsTextScale(useLocalPrefs().prefs.listingsTextSize);
}

export function atTextScale(value: number, scale: number): number {
  return Math.round(value * scale);
}

export function scaledType(
  type: { fontSize: number; lineHeight: number },
  scale: number,
): { fontSize: number; lineHeight: number } {
  return { fontSize: atTextScale(type.fontSize, scale), lineHeight: atTextScale(type.lineHeight, scale) };
}

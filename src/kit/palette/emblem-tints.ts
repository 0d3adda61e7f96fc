import type { PaletteColors } from './brand-colors';

export const EMBLEM_TINT_COUNT = 8;

/** Opacities of an emblem's gradient in the primary colour, from top to bottom. */
export const EMBLEM_WASH = {
  plain: [0.85, 1],
  editing: [0.35, 0.2],
  hero: [0.4, 0.18],
} as const;

const START_HUE = 214;
/** Saturation and lightness by turns, so that neighbours differ in more than their hue. */
const DEPTHS = [
  [0.32, 0.23],
  [0.26, 0.21],
] as const;

/** Hue in degrees, the others between 0 and 1. */
export function hueToHex(hue: number, saturation: number, lightness: number): string {
  const sixth = (((hue % 360) + 360) % 360) / 60;
  const chroma = (1 - Math.abs(2 * lightness - 1)) * saturation;
  const second = chroma * (1 - Math.abs((sixth % 2) - 1));
  const base = lightness - chroma / 2;
  const channels = [
    [chroma, second, 0],
    [second, chroma, 0],
    [0, chroma, second],
    [0, second, chroma],
    [second, 0, chroma],
    [chroma, 0, second],
  ][Math.floor(sixth)] ?? [0, 0, 0];
  const hex = channels.map((value) =>
    Math.round((value + base) * 255)
      .toString(16)
      .padStart(2, '0'),
  );
  return `#${hex.join('').toUpperCase()}`;
}

/** Deep, muted colours spread evenly around the wheel. */
export function deepTints(length = EMBLEM_TINT_COUNT, startHue = START_HUE): string[] {
  const step = 360 / Math.max(1, length);
  return Array.from({ length }, (_, index) => {
    const [saturation, lightness] = DEPTHS[index % 2 === 0 ? 0 : 1];
    return hueToHex(startHue + index * step, saturation, lightness);
  });
}

/** The same viewer always gets the same tint, and neighbouring numbers get distant ones. */
export function emblemTintIndex(id: unknown, count = EMBLEM_TINT_COUNT): number {
  const number = Math.abs(Math.trunc(id === null ? Number.NaN : Number(id)));
  if (count <= 0 || !Number.isFinite(number)) return 0;
  return (5 * number + Math.floor(number / count)) % count;
}

export function keyTintIndex(key: string | null | undefined, count = EMBLEM_TINT_COUNT): number {
  const text = (key ?? '').trim();
  if (count <= 0 || text === '') return 0;
  let hash = 7;
  for (const sign of text) hash = (Math.imul(hash, 31) + (sign.codePointAt(0) ?? 0)) >>> 0;
  return hash % count;
}

/**
 * The ground of a station tile: plain behind a logo, else the tint of its key. Logos are made for dark grounds, and a
 * light brand has a plate of its own for them.
 */
export function plateTint(
  key: string | null | undefined,
  hasLogo: boolean,
  focused: boolean,
  colors: Pick<PaletteColors, 'surface' | 'surfaceVariant' | 'artPlate' | 'emblemTints'>,
): string {
  const tint = hasLogo ? undefined : colors.emblemTints[keyTintIndex(key, colors.emblemTints.length)];
  return tint ?? (focused && colors.artPlate === colors.surfaceVariant ? colors.surface : colors.artPlate);
}

/** The first letter or digit of a name. */
export function emblemInitial(name: string | null | undefined): string {
  const signs = [...(name ?? '').trim()];
  const first = signs.find((sign) => /[\p{L}\p{N}]/u.test(sign)) ?? signs[0];
  return first?.toLocaleUpperCase() ?? '?';
}

export function emblemMark(marked: boolean, colors: Pick<PaletteColors, 'accent' | 'clear'>): string {
  return marked ? colors.accent : colors.clear;
}

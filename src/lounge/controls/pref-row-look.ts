import type { PaletteColors } from '@/kit/palette/brand-colors';

/** The opacity of a disabled row. */
export const PREF_ROW_DIM = 0.4;

/** The measures of preference rows and groups, in steps of the palette's grid. */
export function prefRowSizes(spacing: (steps: number) => number) {
  return {
    padX: spacing(4),
    padY: spacing(3),
    gap: spacing(3),
    tailGap: spacing(2),
    below: spacing(2),
    noteTop: spacing(0.5),
    arrow: spacing(4),
    stripGap: spacing(2),
    pillX: spacing(3.5),
    pillY: spacing(1.5),
    groupX: spacing(5),
    groupY: spacing(3),
    groupGap: spacing(4),
    groupGlyph: spacing(5.6),
  };
}

export function prefRowTone(colors: PaletteColors, lit: boolean, danger: boolean) {
  if (lit) return { card: colors.accent, title: colors.onAccent, quiet: colors.onAccent, noteFade: 0.75 };
  return {
    card: colors.surface,
    title: danger ? colors.error : colors.textPrimary,
    quiet: colors.textSecondary,
    noteFade: 1,
  };
}

export function groupTone(colors: PaletteColors, lit: boolean, active: boolean) {
  if (lit) return { fill: colors.accent, ink: colors.onAccent };
  if (active) return { fill: colors.surface, ink: colors.textPrimary };
  return { fill: colors.clear, ink: colors.textSecondary };
}

export function pillTone(colors: PaletteColors, lit: boolean, chosen: boolean) {
  if (lit) return { fill: colors.textPrimary, ink: colors.background, bold: chosen };
  if (chosen) return { fill: colors.background, ink: colors.accentInk, bold: true };
  return { fill: colors.surfaceVariant, ink: colors.textPrimary, bold: false };
}

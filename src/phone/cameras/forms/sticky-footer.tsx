import type { ReactNode } from 'react';
import { StyleSheet, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { type Palette, usePalette, usePaletteStyles } from '@/kit';

/** Holds a page's main button below what scrolls. */
export function StickyFooter({ children }: { children: ReactNode }) {
  const { space } = usePalette();
  const styles = usePaletteStyles(makeStyles);
  const { bottom } = useSafeAreaInsets();
  return <View style={[styles.bar, { paddingBottom: space.md + bottom }]}>{children}</View>;
}

const makeStyles = ({ colors, line, space }: Palette) =>
  StyleSheet.create({
    bar: {
      gap: space.sm,
      paddingHorizontal: space.lg,
      paddingTop: space.md,
      backgroundColor: colors.surface,
      borderTopWidth: line.hair,
      borderTopColor: colors.rule,
    },
  });

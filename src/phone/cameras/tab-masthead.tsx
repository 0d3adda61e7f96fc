import type { ReactNode } from 'react';
import { StyleSheet, View } from 'react-native';
import { type Palette, StyledText, usePaletteStyles } from '@/kit';

interface TabMastheadProps {
  title: string;
  meta?: string;
  trailing?: ReactNode;
}

/** The head of a camera tab. */
export function TabMasthead({ title, meta, trailing }: TabMastheadProps) {
  const styles = usePaletteStyles(makeStyles);
  return (
    <View style={styles.row}>
      <StyledText variant="display" numberOfLines={1} accessibilityRole="header" style={styles.title}>
        {title}
      </StyledText>
      {meta ? (
        <StyledText variant="mono" muted style={styles.meta}>
          {meta}
        </StyledText>
      ) : null}
      {trailing}
    </View>
  );
}

function makeStyles({ colors, controlHeight, line, space }: Palette) {
  return StyleSheet.create({
    row: {
      flexDirection: 'row',
      alignItems: 'flex-end',
      gap: space.md,
      // The same with and without a button at its end.
      minHeight: controlHeight + space.md + space.sm,
      paddingHorizontal: space.md,
      paddingTop: space.md,
      paddingBottom: space.sm,
      borderBottomWidth: line.hair,
      borderBottomColor: colors.rule,
    },
    title: { flex: 1 },
    meta: { paddingBottom: space.sm },
  });
}

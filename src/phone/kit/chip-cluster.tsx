import type { ReactNode } from 'react';
import { StyleSheet, View } from 'react-native';
import { type Palette, StyledText, usePaletteStyles } from '@/kit';

function makeStyles({ spacing }: Palette) {
  return StyleSheet.create({
    block: { marginTop: spacing(4), gap: spacing(2) },
    chips: { flexDirection: 'row', flexWrap: 'wrap', gap: spacing(2) },
  });
}

/** A titled group of chips. */
export function ChipCluster({ title, children }: { title: string; children: ReactNode }) {
  const styles = usePaletteStyles(makeStyles);
  return (
    <View style={styles.block}>
      <StyledText variant="overline">{title}</StyledText>
      <View style={styles.chips}>{children}</View>
    </View>
  );
}

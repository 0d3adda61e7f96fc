import { StyleSheet, View } from 'react-native';
import { type Palette, usePaletteStyles } from '@/kit';

const WIDTH = 2;
const DOT = 8;

/** Marks the present, over ruler and rows. */
export function LoungeNowLine({ x }: { x: number | null }) {
  const styles = usePaletteStyles(makeStyles);
  if (x === null) return null;
  return (
    <View testID="now-line" pointerEvents="none" style={[styles.line, { left: x }]}>
      <View style={styles.dot} />
    </View>
  );
}

function makeStyles({ colors, radius }: Palette) {
  return StyleSheet.create({
    line: { position: 'absolute', top: 0, bottom: 0, width: WIDTH, backgroundColor: colors.accent },
    dot: {
      position: 'absolute',
      top: 0,
      left: (WIDTH - DOT) / 2,
      width: DOT,
      height: DOT,
      borderRadius: radius.dot,
      backgroundColor: colors.accent,
    },
  });
}

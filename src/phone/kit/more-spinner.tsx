import { StyleSheet, View } from 'react-native';
import { type Palette, Spinner, usePaletteStyles } from '@/kit';
import { RAIL_MORE_CELL } from '../streaming/reels/layout';

function makeStyles({ spacing }: Palette) {
  return StyleSheet.create({
    below: { alignItems: 'center', paddingVertical: spacing(4) },
    behind: { flex: 1, width: RAIL_MORE_CELL, alignItems: 'center', justifyContent: 'center' },
  });
}

/** Ends a list while its next page comes: below its last row, or behind the last card of a rail. */
export function MoreSpinner({ rail = false }: { rail?: boolean }) {
  const styles = usePaletteStyles(makeStyles);
  return (
    <View style={rail ? styles.behind : styles.below}>
      <Spinner size="small" fill={false} />
    </View>
  );
}

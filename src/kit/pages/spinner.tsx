import { ActivityIndicator, StyleSheet, View } from 'react-native';
import { useTexts } from '@/foundation';
import { PAGE_COPY } from '@/kit/copy';
import { usePalette } from '@/kit/palette/palette';
import { PulseBlocks } from './pulse-blocks';

interface SpinnerProps {
  size?: 'large' | 'small';
  /** Takes all the room there is and paints it. */
  fill?: boolean;
  color?: string;
  look?: 'blocks' | 'ring';
}

const styles = StyleSheet.create({
  row: { flexDirection: 'row', alignItems: 'center', justifyContent: 'center' },
  fill: { flex: 1 },
});

export function Spinner({ size = 'large', fill = true, color, look = 'blocks' }: SpinnerProps) {
  const t = useTexts();
  const { colors, isTV } = usePalette();
  const side = Math.round((size === 'large' ? 9 : 5) * (isTV ? 1.5 : 1));
  return (
    <View
      accessibilityRole="progressbar"
      accessibilityLabel={t(PAGE_COPY.loading)}
      style={[styles.row, fill && styles.fill, fill && { backgroundColor: colors.background }]}
    >
      {look === 'ring' ? (
        <ActivityIndicator size={size} color={color ?? colors.accentInk} />
      ) : (
        <PulseBlocks
          style={{ width: side, height: side, marginHorizontal: side / 3, backgroundColor: color ?? colors.primary }}
        />
      )}
    </View>
  );
}

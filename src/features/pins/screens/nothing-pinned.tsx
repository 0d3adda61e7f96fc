import { StyleSheet, View } from 'react-native';
import { Icon, StyledText, usePalette } from '@/kit';
import { PINS_COPY } from '../copy';

export function NothingPinned() {
  const { colors, spacing } = usePalette();
  return (
    <View style={[styles.column, { gap: spacing(2) }]}>
      <Icon name="star-outline" size={72} strokeWidth={1} color={colors.surfaceVariant} />
      <StyledText variant="title" tKey={PINS_COPY.title} />
      <StyledText muted style={styles.text} tKey={PINS_COPY.nothing} />
    </View>
  );
}

const styles = StyleSheet.create({
  column: { flex: 1, alignItems: 'center', justifyContent: 'center' },
  text: { textAlign: 'center' },
});

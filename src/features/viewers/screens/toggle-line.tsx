import { StyleSheet } from 'react-native';
import { Focusable, type Palette, StyledText, useLit, usePalette, usePaletteStyles } from '@/kit';

/** A setting with its value; a press changes it. */
export function ToggleLine({ label, value, onPress }: { label: string; value: string; onPress: () => void }) {
  const { colors } = usePalette();
  const styles = usePaletteStyles(makeStyles);
  const { lit, follow } = useLit();
  return (
    <Focusable
      ring={false}
      {...follow}
      onPress={onPress}
      accessibilityRole="switch"
      accessibilityLabel={label}
      style={styles.line}
      focusedStyle={styles.lit}
    >
      <StyledText variant="heading" numberOfLines={1} color={lit ? colors.onPrimary : undefined} style={styles.label}>
        {label}
      </StyledText>
      <StyledText color={lit ? colors.onPrimary : colors.textSecondary}>{value}</StyledText>
    </Focusable>
  );
}

function makeStyles({ colors, controlHeight, radius, spacing }: Palette) {
  return StyleSheet.create({
    line: {
      flexDirection: 'row',
      alignItems: 'center',
      gap: spacing(4),
      minHeight: controlHeight,
      paddingHorizontal: spacing(5),
      borderRadius: radius.soft,
      backgroundColor: colors.surface,
    },
    lit: { backgroundColor: colors.primary },
    label: { flex: 1 },
  });
}

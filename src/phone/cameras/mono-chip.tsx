import { StyleSheet } from 'react-native';
import { Focusable, type Palette, StyledText, usePalette, usePaletteStyles } from '@/kit';

function makeStyles({ colors, line, space }: Palette) {
  return StyleSheet.create({
    chip: {
      justifyContent: 'center',
      minHeight: 36,
      paddingHorizontal: space.md,
      borderWidth: line.hair,
      borderColor: colors.rule2,
      backgroundColor: colors.surface,
    },
    active: { borderColor: colors.rule3, backgroundColor: colors.rule3 },
    label: { textTransform: 'uppercase' },
  });
}

interface MonoChipProps {
  label: string;
  active: boolean;
  onPress: () => void;
  accessibilityLabel?: string;
}

/** A choice among cameras or days. */
export function MonoChip({ label, active, onPress, accessibilityLabel = label }: MonoChipProps) {
  const { colors } = usePalette();
  const styles = usePaletteStyles(makeStyles);
  return (
    <Focusable
      style={[styles.chip, active && styles.active]}
      accessibilityRole="button"
      accessibilityLabel={accessibilityLabel}
      accessibilityState={{ selected: active }}
      onPress={onPress}
    >
      <StyledText
        variant="mono"
        numberOfLines={1}
        color={active ? colors.surface : colors.textSecondary}
        style={styles.label}
      >
        {label}
      </StyledText>
    </Focusable>
  );
}

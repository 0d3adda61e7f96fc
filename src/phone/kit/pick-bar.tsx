import { StyleSheet } from 'react-native';
import { Focusable, Icon, type Palette, StyledText, usePalette, usePaletteStyles } from '@/kit';

interface PickBarProps {
  /** The choice of the moment. */
  label: string;
  hint?: string;
  onPress: () => void;
}

function makeStyles({ colors, radius, spacing }: Palette) {
  return StyleSheet.create({
    bar: {
      flexDirection: 'row',
      alignItems: 'center',
      justifyContent: 'space-between',
      marginHorizontal: spacing(4),
      marginTop: spacing(2),
      marginBottom: spacing(4),
      paddingVertical: spacing(3.5),
      paddingHorizontal: spacing(4),
      borderRadius: radius.soft,
      backgroundColor: colors.surfaceVariant,
    },
    label: { flexShrink: 1 },
  });
}

/** Says what is chosen and leads to the picker. */
export function PickBar({ label, hint, onPress }: PickBarProps) {
  const { colors } = usePalette();
  const styles = usePaletteStyles(makeStyles);
  return (
    <Focusable
      style={styles.bar}
      accessibilityRole="button"
      accessibilityLabel={label}
      accessibilityHint={hint}
      onPress={onPress}
    >
      <StyledText numberOfLines={1} style={styles.label}>
        {label}
      </StyledText>
      <Icon name="chevron-down" size={20} color={colors.textSecondary} />
    </Focusable>
  );
}

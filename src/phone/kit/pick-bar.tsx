import { type StyleProp, StyleSheet, type ViewStyle } from 'react-native';
import { Focusable, Icon, type Palette, StyledText, usePalette, usePaletteStyles } from '@/kit';

interface PickBarProps {
  /** The present choice. */
  label: string;
  hint?: string;
  onPress: () => void;
  style?: StyleProp<ViewStyle>;
}

function makeStyles({ colors, controlHeight, radius, spacing }: Palette) {
  return StyleSheet.create({
    bar: {
      flexDirection: 'row',
      alignItems: 'center',
      justifyContent: 'space-between',
      gap: spacing(2),
      minHeight: controlHeight,
      marginHorizontal: spacing(4),
      marginTop: spacing(2),
      marginBottom: spacing(3),
      paddingHorizontal: spacing(4),
      borderRadius: radius.soft,
      backgroundColor: colors.surfaceVariant,
    },
    label: { flexShrink: 1, fontWeight: '600' },
  });
}

/** Says what is chosen and leads to the picker. */
export function PickBar({ label, hint, onPress, style }: PickBarProps) {
  const { colors } = usePalette();
  const styles = usePaletteStyles(makeStyles);
  return (
    <Focusable
      style={[styles.bar, style]}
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

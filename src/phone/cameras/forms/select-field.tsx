import { StyleSheet, View } from 'react-native';
import { Focusable, Icon, type Palette, StyledText, usePaletteStyles } from '@/kit';

interface SelectFieldProps {
  label: string;
  value: string;
  onPress: () => void;
}

/** Looks like a text field and opens a list. */
export function SelectField({ label, value, onPress }: SelectFieldProps) {
  const styles = usePaletteStyles(makeStyles);
  return (
    <View>
      <StyledText variant="overline" style={styles.label}>
        {label}
      </StyledText>
      <Focusable
        style={styles.box}
        accessibilityRole="button"
        accessibilityLabel={`${label}: ${value}`}
        onPress={onPress}
      >
        <StyledText numberOfLines={1} style={styles.value}>
          {value}
        </StyledText>
        <Icon name="chevron-down" size={18} />
      </Focusable>
    </View>
  );
}

function makeStyles({ colors, controlHeight, line, radius, space }: Palette) {
  return StyleSheet.create({
    label: { marginBottom: space.xs + 2 },
    box: {
      flexDirection: 'row',
      alignItems: 'center',
      gap: space.sm,
      minHeight: controlHeight,
      paddingHorizontal: space.md,
      backgroundColor: colors.surface,
      borderWidth: line.rule,
      borderColor: colors.rule2,
      borderRadius: radius.control,
    },
    value: { flex: 1 },
  });
}

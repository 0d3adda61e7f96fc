import { StyleSheet } from 'react-native';
import { Focusable, Icon, type IconName, type Palette, StyledText, usePalette, usePaletteStyles } from '@/kit';
import { FLOAT_PILL_HEIGHT } from './float-room';

interface FloatPillProps {
  icon: IconName;
  text: string;
  accessibilityLabel: string;
  onPress: () => void;
  /** From the edges of the screen. */
  bottom: number;
  right: number;
  testID?: string;
}

function makeStyles({ colors, radius, spacing }: Palette) {
  return StyleSheet.create({
    pill: {
      position: 'absolute',
      flexDirection: 'row',
      alignItems: 'center',
      gap: spacing(1.5),
      minHeight: FLOAT_PILL_HEIGHT,
      paddingHorizontal: spacing(3.5),
      borderRadius: radius.round,
      backgroundColor: colors.primary,
      shadowColor: colors.scrim,
      shadowOpacity: 1,
      shadowRadius: 12,
      shadowOffset: { width: 0, height: 6 },
      elevation: 6,
    },
    pressed: { opacity: 0.8 },
  });
}

/** The one action of a page, over its list. */
export function FloatPill({ icon, text, accessibilityLabel, onPress, bottom, right, testID }: FloatPillProps) {
  const { colors } = usePalette();
  const styles = usePaletteStyles(makeStyles);
  return (
    <Focusable
      style={[styles.pill, { bottom, right }]}
      focusedStyle={styles.pressed}
      hitSlop={4}
      accessibilityRole="button"
      accessibilityLabel={accessibilityLabel}
      testID={testID}
      onPress={onPress}
    >
      <Icon name={icon} size={18} color={colors.onPrimary} />
      <StyledText variant="label" numberOfLines={1} color={colors.onPrimary}>
        {text}
      </StyledText>
    </Focusable>
  );
}

import { StyleSheet } from 'react-native';
import { Focusable, Icon, type Palette, usePalette, usePaletteStyles } from '@/kit';

function makeStyles({ colors, radius, spacing }: Palette) {
  return StyleSheet.create({
    badge: {
      position: 'absolute',
      top: spacing(1.5),
      left: spacing(1.5),
      alignItems: 'center',
      justifyContent: 'center',
      width: spacing(6),
      height: spacing(6),
      borderRadius: radius.round,
      backgroundColor: colors.mediaScrim,
    },
  });
}

/** Takes the tile under it away. */
export function DropBadge({ onPress, accessibilityLabel }: { onPress: () => void; accessibilityLabel: string }) {
  const { colors } = usePalette();
  const styles = usePaletteStyles(makeStyles);
  return (
    <Focusable
      style={styles.badge}
      hitSlop={6}
      accessibilityRole="button"
      accessibilityLabel={accessibilityLabel}
      onPress={onPress}
    >
      <Icon name="close" size={14} color={colors.onMedia} />
    </Focusable>
  );
}

import { StyleSheet } from 'react-native';
import { Focusable, Icon, type IconName, type Palette, usePalette, usePaletteStyles } from '@/kit';
import { roundFace, TRANSPORT } from './transport';

const makeStyles = ({ colors, radius, spacing }: Palette) =>
  StyleSheet.create({
    button: {
      alignItems: 'center',
      justifyContent: 'center',
      width: spacing(TRANSPORT.topKey),
      height: spacing(TRANSPORT.topKey),
      borderRadius: radius.round,
      backgroundColor: colors.mediaChip,
    },
  });

interface MediaRoundButtonProps {
  icon: IconName;
  label: string;
  active?: boolean;
  onPress: () => void;
}

/** A round key in the player's top bar. */
export function MediaRoundButton({ icon, label, active, onPress }: MediaRoundButtonProps) {
  const { colors } = usePalette();
  const styles = usePaletteStyles(makeStyles);
  return (
    <Focusable
      hitSlop={6}
      accessibilityRole="button"
      accessibilityLabel={label}
      accessibilityState={active === undefined ? undefined : { selected: active }}
      onPress={onPress}
      style={styles.button}
    >
      <Icon name={roundFace(icon)} size={24} cap="round" color={active ? colors.accent : colors.textPrimary} />
    </Focusable>
  );
}

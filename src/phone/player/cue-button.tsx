import { StyleSheet } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { Focusable, Icon, type IconName, type Palette, StyledText, usePalette, usePaletteStyles } from '@/kit';
import { cueLift } from './transport';

const makeStyles = ({ colors, radius, space, spacing }: Palette) =>
  StyleSheet.create({
    button: {
      position: 'absolute',
      flexDirection: 'row',
      alignItems: 'center',
      gap: space.sm,
      minHeight: spacing(11),
      paddingHorizontal: spacing(4),
      borderRadius: radius.soft,
      backgroundColor: colors.onMedia,
    },
    label: { fontWeight: '600' },
  });

interface CueButtonProps {
  icon: IconName;
  label: string;
  /** The controls stand below it. */
  lifted: boolean;
  /** How much of the window they take, once that is known: it differs with its shape. */
  clear?: number;
  onPress: () => void;
}

/** Passes over an intro, or goes on from the credits. */
export function CueButton({ icon, label, lifted, clear = 0, onPress }: CueButtonProps) {
  const { colors, spacing } = usePalette();
  const styles = usePaletteStyles(makeStyles);
  const { right, bottom } = useSafeAreaInsets();
  return (
    <Focusable
      accessibilityRole="button"
      accessibilityLabel={label}
      onPress={onPress}
      style={[styles.button, { right: right + spacing(6), bottom: clear || bottom + spacing(cueLift(lifted)) }]}
    >
      <StyledText variant="mediaBody" numberOfLines={1} color={colors.mediaGround} style={styles.label}>
        {label}
      </StyledText>
      <Icon name={icon} size={22} cap="round" color={colors.mediaGround} />
    </Focusable>
  );
}

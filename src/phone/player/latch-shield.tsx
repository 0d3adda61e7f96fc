import { Pressable, StyleSheet, View } from 'react-native';
import { useTexts } from '@/foundation';
import { Focusable, Icon, type Palette, StyledText, usePalette, usePaletteStyles } from '@/kit';
import { PLAYER_COPY } from './copy';

const makeStyles = ({ colors, radius, space, spacing }: Palette) =>
  StyleSheet.create({
    layer: { ...StyleSheet.absoluteFill, alignItems: 'center', justifyContent: 'center' },
    pill: {
      flexDirection: 'row',
      alignItems: 'center',
      gap: space.sm,
      minHeight: spacing(12),
      paddingHorizontal: spacing(6),
      borderRadius: radius.round,
      backgroundColor: colors.mediaCard,
    },
    label: { fontWeight: '600' },
  });

/** Takes every touch of a locked screen. */
export function LatchShield({
  title,
  pill,
  onReveal,
  onUnlock,
}: {
  title: string;
  pill: boolean;
  onReveal: () => void;
  onUnlock: () => void;
}) {
  const t = useTexts();
  const { colors } = usePalette();
  const styles = usePaletteStyles(makeStyles);
  const label = t(PLAYER_COPY.unlock);
  return (
    <View style={StyleSheet.absoluteFill}>
      <Pressable
        accessibilityRole="button"
        accessibilityLabel={title}
        style={StyleSheet.absoluteFill}
        onPress={onReveal}
      />
      {pill && (
        <View pointerEvents="box-none" style={styles.layer}>
          <Focusable accessibilityRole="button" accessibilityLabel={label} onPress={onUnlock} style={styles.pill}>
            <Icon name="lock-open" size={20} cap="round" color={colors.textPrimary} />
            <StyledText variant="mediaBody" style={styles.label}>
              {label}
            </StyledText>
          </Focusable>
        </View>
      )}
    </View>
  );
}

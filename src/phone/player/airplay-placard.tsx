import { StyleSheet, View } from 'react-native';
import { Icon, type Palette, StyledText, usePalette, usePaletteStyles } from '@/kit';
import { AIRPLAY_TEXT } from './copy';

const makeStyles = ({ colors, space, spacing }: Palette) =>
  StyleSheet.create({
    ground: {
      ...StyleSheet.absoluteFill,
      alignItems: 'center',
      justifyContent: 'center',
      gap: spacing(3),
      padding: space.lg,
      backgroundColor: colors.background,
    },
    line: { textAlign: 'center' },
    body: { maxWidth: 520, textAlign: 'center' },
  });

/** Stands for a picture that another screen shows. */
export function AirPlayPlacard({ dead }: { dead: boolean }) {
  const { colors } = usePalette();
  const styles = usePaletteStyles(makeStyles);
  const ink = dead ? colors.error : colors.textSecondary;
  return (
    <View pointerEvents="none" style={styles.ground}>
      <Icon name="airplay" size={64} cap="round" color={ink} />
      <StyledText
        variant="heading"
        color={ink}
        style={styles.line}
        tKey={dead ? AIRPLAY_TEXT.stalledTitle : AIRPLAY_TEXT.playing}
      />
      {dead && <StyledText muted style={styles.body} tKey={AIRPLAY_TEXT.stalledBody} />}
    </View>
  );
}

import { StyleSheet, View } from 'react-native';
import { IconTile, type Palette, StyledText, usePaletteStyles } from '@/kit';
import { PHONE_SIGHT_COPY } from './copy';

/** Stands for a camera's picture while another screen shows it. */
export function AirPlayNotice() {
  const styles = usePaletteStyles(makeStyles);
  return (
    <View pointerEvents="none" style={styles.ground}>
      <IconTile icon="airplay" tone="primary" size={48} />
      <StyledText muted tKey={PHONE_SIGHT_COPY.elsewhere} />
    </View>
  );
}

const makeStyles = ({ colors, space }: Palette) =>
  StyleSheet.create({
    ground: {
      ...StyleSheet.absoluteFill,
      alignItems: 'center',
      justifyContent: 'center',
      gap: space.md,
      backgroundColor: colors.surface,
    },
  });

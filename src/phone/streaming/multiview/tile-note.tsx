import { StyleSheet, View } from 'react-native';
import { Focusable, type Palette, Spinner, StyledText, usePalette, usePaletteStyles } from '@/kit';

/** Room for the marks in the tile's corners. */
const CORNERS = 34;

interface TileNoteProps {
  /** A text key; without one the tile loads. */
  note?: string;
  button?: { label: string; onPress: () => void };
}

/** Lies over a tile without a picture. All but its button leaves the touch to the tile. */
export function TileNote({ note, button }: TileNoteProps) {
  const { colors } = usePalette();
  const styles = usePaletteStyles(makeStyles);
  return (
    <View pointerEvents="box-none" style={styles.veil}>
      {note ? (
        <View pointerEvents="none">
          <StyledText variant="mediaCaption" tKey={note} color={colors.onMedia} numberOfLines={2} style={styles.note} />
        </View>
      ) : (
        <Spinner look="ring" fill={false} />
      )}
      {button ? (
        <Focusable accessibilityRole="button" hitSlop={8} onPress={button.onPress} style={styles.button}>
          <StyledText variant="mediaCaption" tKey={button.label} color={colors.onPrimary} numberOfLines={1} />
        </Focusable>
      ) : null}
    </View>
  );
}

const makeStyles = ({ colors, radius, spacing }: Palette) =>
  StyleSheet.create({
    veil: {
      ...StyleSheet.absoluteFill,
      alignItems: 'center',
      justifyContent: 'center',
      gap: spacing(2),
      paddingHorizontal: CORNERS,
      backgroundColor: colors.mediaVeil,
    },
    note: { textAlign: 'center' },
    button: {
      paddingHorizontal: spacing(4),
      paddingVertical: spacing(1.5),
      borderRadius: radius.soft,
      backgroundColor: colors.primary,
    },
  });

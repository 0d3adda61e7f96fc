import { StyleSheet } from 'react-native';
import type { TileFrame } from '@/features/multiview/layout';
import { useTexts } from '@/foundation';
import { Focusable, Icon, type Palette, StyledText, usePalette, usePaletteStyles } from '@/kit';
import { PHONE_MULTIVIEW_COPY } from './copy';

/** The free place after the last tile. */
export function PlusTile({ frame, onPress }: { frame: TileFrame; onPress: () => void }) {
  const t = useTexts();
  const { colors } = usePalette();
  const styles = usePaletteStyles(makeStyles);
  return (
    <Focusable
      accessibilityRole="button"
      accessibilityLabel={t(PHONE_MULTIVIEW_COPY.add)}
      onPress={onPress}
      style={[styles.tile, { left: frame.x, top: frame.y, width: frame.w, height: frame.h }]}
    >
      <Icon name="plus" size={24} color={colors.textSecondary} />
      <StyledText variant="caption" muted tKey={PHONE_MULTIVIEW_COPY.add} />
    </Focusable>
  );
}

const makeStyles = ({ colors, line, radius, spacing }: Palette) =>
  StyleSheet.create({
    tile: {
      position: 'absolute',
      alignItems: 'center',
      justifyContent: 'center',
      gap: spacing(1),
      borderWidth: line.rule,
      borderStyle: 'dashed',
      borderColor: colors.rule3,
      borderRadius: radius.art,
    },
  });

import { StyleSheet } from 'react-native';
import { Focusable, type Palette, StyledText, usePaletteStyles } from '@/kit';
import { prefInk, prefLook } from './pref-look';

function makeStyles(palette: Palette) {
  const { well, alarm } = prefInk(palette.colors);
  const { pillX, pillY } = prefLook(palette);
  return StyleSheet.create({
    pill: {
      paddingHorizontal: pillX,
      paddingVertical: pillY,
      borderRadius: palette.radius.round,
      backgroundColor: well,
    },
    label: { color: alarm, fontWeight: '700' },
  });
}

/** Forgets a setting. */
export function ClearPill({ label, onClear }: { label: string; onClear: () => void }) {
  const styles = usePaletteStyles(makeStyles);
  return (
    <Focusable style={styles.pill} accessibilityRole="button" accessibilityLabel={label} onPress={onClear}>
      <StyledText variant="caption" numberOfLines={1} style={styles.label}>
        {label}
      </StyledText>
    </Focusable>
  );
}

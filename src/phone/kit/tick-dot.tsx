import { StyleSheet, View } from 'react-native';
import { Icon, type Palette, usePaletteStyles } from '@/kit';
import { prefInk, prefLook } from './pref-look';

function makeStyles(palette: Palette) {
  const { lit, onLit, well } = prefInk(palette.colors);
  const { tick, tickGlyph, tickRing } = prefLook(palette);
  return {
    onLit,
    tickGlyph,
    ...StyleSheet.create({
      dot: {
        alignItems: 'center',
        justifyContent: 'center',
        width: tick,
        height: tick,
        borderRadius: palette.radius.round,
      },
      on: { backgroundColor: lit },
      off: { borderWidth: tickRing, borderColor: well },
    }),
  };
}

/** Says whether a line belongs to a set; the line itself is pressed. */
export function TickDot({ on }: { on: boolean }) {
  const { onLit, tickGlyph, ...styles } = usePaletteStyles(makeStyles);
  return (
    <View style={[styles.dot, on ? styles.on : styles.off]}>
      {on && <Icon name="check" size={tickGlyph} color={onLit} />}
    </View>
  );
}

import { StyleSheet, View } from 'react-native';
import { Icon, type Palette, StyledText, usePalette, usePaletteStyles } from '@/kit';

/** The arc lies below the middle of its square, and its arrowhead reaches in from above. */
const ARC_DROP = 1 / 12;

const makeStyles = ({ typography }: Palette) =>
  StyleSheet.create({
    box: { alignItems: 'center', justifyContent: 'center' },
    arrow: { ...StyleSheet.absoluteFill },
    mirrored: { transform: [{ scaleX: -1 }] },
    media: { ...typography.mediaBody, fontSize: 11, fontWeight: '700' },
  });

interface StepGlyphProps {
  back: boolean;
  seconds: number;
  size: number;
  color: string;
  look?: 'panel' | 'media';
}

/** An arrow around the seconds that a step takes. */
export function StepGlyph({ back, seconds, size, color, look = 'panel' }: StepGlyphProps) {
  const { fonts } = usePalette();
  const styles = usePaletteStyles(makeStyles);
  const media = look === 'media';
  const panel = { fontFamily: fonts.mono, fontSize: Math.round(size * 0.32), lineHeight: Math.round(size * 0.4) };
  return (
    <View style={[styles.box, { width: size, height: size }]}>
      <View style={[styles.arrow, back && styles.mirrored]}>
        <Icon name="refresh" size={size} cap={media ? 'round' : 'square'} color={color} />
      </View>
      <StyledText color={color} style={[media ? styles.media : panel, { top: size * ARC_DROP }]}>
        {seconds}
      </StyledText>
    </View>
  );
}

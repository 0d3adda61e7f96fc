import { memo } from 'react';
import { type StyleProp, StyleSheet, View, type ViewStyle } from 'react-native';
import { shareOf } from '@/kit/palette/art-geometry';
import { type Palette, usePalette, usePaletteStyles } from '@/kit/palette/palette';

interface ProgressBarProps {
  /** Between 0 and 1. */
  fraction: number;
  height?: number;
  trackColor?: string;
  fillColor?: string;
  /** A second position, between 0 and 1. */
  marker?: number;
  /** "media" lies over video and art. */
  look?: 'bar' | 'media';
  style?: StyleProp<ViewStyle>;
}

function makeStyles({ colors, radius }: Palette) {
  const marker: ViewStyle = { position: 'absolute', marginLeft: -1 };
  return {
    bar: StyleSheet.create({
      track: { overflow: 'hidden', backgroundColor: colors.rule },
      fill: { height: '100%', backgroundColor: colors.primary },
      marker: { ...marker, top: 0, bottom: 0, width: 3, backgroundColor: colors.accentWash },
    }),
    media: StyleSheet.create({
      track: { borderRadius: radius.round, backgroundColor: colors.mediaTrack },
      fill: { height: '100%', borderRadius: radius.round, backgroundColor: colors.accent },
      marker: {
        ...marker,
        top: -3,
        bottom: -3,
        width: 2,
        borderRadius: radius.round,
        backgroundColor: colors.onMedia,
      },
    }),
  };
}

function percent(fraction: number): `${number}%` {
  return `${Math.round((shareOf(fraction) ?? 0) * 10_000) / 100}%`;
}

export const ProgressBar = memo(function ProgressBar({
  fraction,
  height,
  trackColor,
  fillColor,
  marker,
  look = 'bar',
  style,
}: ProgressBarProps) {
  const { isTV } = usePalette();
  const styles = usePaletteStyles(makeStyles)[look];
  const ownHeight = look === 'media' ? 4 : isTV ? 9 : 6;
  return (
    <View style={[styles.track, { height: height ?? ownHeight }, trackColor && { backgroundColor: trackColor }, style]}>
      <View style={[styles.fill, { width: percent(fraction) }, fillColor && { backgroundColor: fillColor }]} />
      {marker !== undefined && <View style={[styles.marker, { left: percent(marker) }]} />}
    </View>
  );
});

import { memo } from 'react';
import { StyleSheet, useWindowDimensions, View } from 'react-native';
import { BACKDROP_MAX_PX, type Palette, Photo, usePaletteStyles } from '@/kit';

const makeStyles = ({ colors }: Palette) =>
  StyleSheet.create({
    veil: { ...StyleSheet.absoluteFill, backgroundColor: colors.mediaVeil },
    shade: { ...StyleSheet.absoluteFill, backgroundColor: colors.mediaShade },
  });

/** Stands for the picture while there is none. */
export const ProjectorBackdrop = memo(function ProjectorBackdrop({
  url,
  shade,
}: {
  url?: string | null;
  shade: boolean;
}) {
  const { width, height } = useWindowDimensions();
  const styles = usePaletteStyles(makeStyles);
  if (!url?.trim()) return null;
  return (
    <View pointerEvents="none" style={StyleSheet.absoluteFill}>
      <Photo url={url} width={width} height={height} radius={0} fit="cover" priority="high" maxPx={BACKDROP_MAX_PX} />
      <View style={shade ? styles.shade : styles.veil} />
    </View>
  );
});

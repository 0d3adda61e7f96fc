import { memo } from 'react';
import { Animated, StyleSheet, View } from 'react-native';
import { useLatest } from '@/foundation';
import { Icon, type Palette, Spinner, usePalette, usePaletteStyles } from '@/kit';
import { GlimpsePlayer, type GlimpsePlayerProps } from '../glimpse-player';
import { useGlimpseLink } from '../state';
import type { Glimpse } from '../wire';
import type { StageMarks } from './stage-rules';

const PAUSED_GLYPH = 64;
const PAUSED_GLYPH_ALPHA = 0.85;

type Slide = Animated.Value | Animated.AnimatedSubtraction<number>;

interface GlimpseStagePlayerProps {
  glimpse: Glimpse;
  width: number;
  height: number;
  active: boolean;
  warm: boolean;
  /** Loads beside the screen, out of sight. */
  parked?: boolean;
  paused?: boolean;
  marks?: StageMarks;
  translateY?: Slide;
  /** The player's z-index. */
  depth: number;
  onSettled?: (key: string, url: string | null, ok: boolean) => void;
  onProgress?: GlimpsePlayerProps['onProgress'];
  onEnded?: GlimpsePlayerProps['onEnded'];
}

/** One trailer on the stage: the shown one, the one that slides away, or one that is loaded ahead. */
export const GlimpseStagePlayer = memo(function GlimpseStagePlayer(props: GlimpseStagePlayerProps) {
  const { width, height, parked = false, translateY, depth } = props;
  return (
    <Animated.View
      pointerEvents="none"
      style={{
        position: 'absolute',
        top: 0,
        left: parked ? width : 0,
        width,
        height,
        zIndex: depth,
        ...(translateY && { transform: [{ translateY }] }),
      }}
    >
      <Screen {...props} />
    </Animated.View>
  );
});

/** A slide moves the layer around it and draws none of this again. */
const Screen = memo(function Screen({
  glimpse,
  width,
  height,
  active,
  warm,
  paused,
  marks,
  onSettled,
  onProgress,
  onEnded,
}: GlimpseStagePlayerProps) {
  const styles = usePaletteStyles(makeStyles);
  const { colors } = usePalette();
  const { url } = useGlimpseLink(glimpse.trailerId, active || warm);
  const newestUrl = useLatest(url);
  return (
    <>
      <GlimpsePlayer
        glimpse={glimpse}
        url={url}
        width={width}
        height={height}
        active={active}
        warm={warm}
        paused={paused}
        onSettled={onSettled && ((key, ok) => onSettled(key, newestUrl.current, ok))}
        onProgress={onProgress}
        onEnded={onEnded}
      />
      {marks?.paused && (
        // The whole glyph fades: a see-through colour would show where its outline lies over its face.
        <View style={[styles.mark, styles.paused]}>
          <Icon name="play" size={PAUSED_GLYPH} color={colors.onMedia} />
        </View>
      )}
      {marks?.spinner && (
        <View style={styles.mark}>
          <Spinner fill={false} />
        </View>
      )}
    </>
  );
});

const makeStyles = (_: Palette) =>
  StyleSheet.create({
    mark: { ...StyleSheet.absoluteFill, alignItems: 'center', justifyContent: 'center' },
    paused: { opacity: PAUSED_GLYPH_ALPHA },
  });

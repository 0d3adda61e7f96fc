import { type DimensionValue, type StyleProp, StyleSheet, View, type ViewStyle } from 'react-native';
import { type Palette, shareOf, usePaletteStyles } from '@/kit';

const TRACK_HEIGHT = 6;
const MARKER_WIDTH = 3;
/** How far the marker stands out above and below the track. */
const MARKER_REACH = 3;
const THUMB_RING = 3;
const THUMB_SIZE = { none: 0, small: 14, big: 26 } as const;

type SeekThumb = keyof typeof THUMB_SIZE;

/** A share of the track as a width or a place on it. */
export function seekPercent(value: number | null | undefined): `${number}%` {
  const share = Number.isFinite(value) ? (shareOf(value) ?? 0) : 0;
  return `${(share * 100).toFixed(2)}%` as `${number}%`;
}

function thumbStyle(size: number): ViewStyle {
  return {
    position: 'absolute',
    width: size,
    height: size,
    top: (TRACK_HEIGHT - size) / 2,
    marginLeft: -size / 2,
    borderRadius: size / 2,
  };
}

function makeStyles({ colors }: Palette) {
  const bar: ViewStyle = {
    position: 'absolute',
    left: 0,
    top: 0,
    height: TRACK_HEIGHT,
    borderRadius: TRACK_HEIGHT / 2,
  };
  return StyleSheet.create({
    track: { height: TRACK_HEIGHT, borderRadius: TRACK_HEIGHT / 2, backgroundColor: colors.mediaTrack },
    ahead: { ...bar, backgroundColor: colors.mediaAhead },
    played: { ...bar, backgroundColor: colors.accent },
    marker: {
      position: 'absolute',
      top: -MARKER_REACH,
      bottom: -MARKER_REACH,
      width: MARKER_WIDTH,
      marginLeft: -MARKER_WIDTH / 2,
      borderRadius: MARKER_WIDTH / 2,
      backgroundColor: colors.onMedia,
    },
    small: { ...thumbStyle(THUMB_SIZE.small), backgroundColor: colors.onMedia },
    big: {
      ...thumbStyle(THUMB_SIZE.big),
      backgroundColor: colors.accent,
      borderWidth: THUMB_RING,
      borderColor: colors.onMedia,
    },
  });
}

interface LoungeSeekTrackProps {
  /** Shares of the track from its start; what is no number counts as 0. */
  fraction: number | null;
  buffered?: number;
  /** Null draws no marker. */
  marker?: number | null;
  thumb?: SeekThumb;
  style?: StyleProp<ViewStyle>;
}

export function LoungeSeekTrack({ fraction, buffered, marker = null, thumb = 'none', style }: LoungeSeekTrackProps) {
  const styles = usePaletteStyles(makeStyles);
  const played = seekPercent(fraction);
  const at = (left: DimensionValue) => ({ left });
  return (
    <View style={[styles.track, style]}>
      <View style={[styles.ahead, { width: seekPercent(buffered) }]} />
      <View style={[styles.played, { width: played }]} />
      {marker !== null && <View style={[styles.marker, at(seekPercent(marker))]} />}
      {thumb !== 'none' && <View style={[styles[thumb], at(played)]} />}
    </View>
  );
}

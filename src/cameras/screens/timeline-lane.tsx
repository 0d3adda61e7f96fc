import { memo } from 'react';
import { StyleSheet, View } from 'react-native';
import { twoDigits } from '@/foundation';
import { Focusable, type Palette, StyledText, useBlockFocusSettled, usePalette, usePaletteStyles } from '@/kit';
import { CLIP_COPY } from '../copy';
import type { SightClip } from '../sights.types';
import { laneLayout, RULER_HOURS, rulerFrac, type TimelineLane } from '../timeline';

/** The column of the cameras' names. */
export const LANE_LABEL_WIDTH = 280;
const LANE_HEIGHT = 64;
const MIN_SEGMENT_WIDTH = 28;
const HOUR_WIDTH = 60;
const LAST_HOUR = 24;

export function HourRuler({ width }: { width: number }) {
  const { colors } = usePalette();
  const styles = usePaletteStyles(makeStyles);
  return RULER_HOURS.map((hour) => {
    const last = hour === LAST_HOUR;
    return (
      <View key={hour} style={[styles.hour, last ? styles.lastHour : { left: rulerFrac(hour) * width }]}>
        <StyledText variant="mono" color={colors.textTertiary}>
          {twoDigits(hour)}
        </StyledText>
        <View style={styles.tick} />
      </View>
    );
  });
}

interface CameraLaneProps {
  lane: TimelineLane;
  width: number;
  landing: string | null | undefined;
  onPlay: (recording: SightClip) => void;
  onTell: (recording: SightClip) => void;
}

/** What one camera recorded on the day. */
export const CameraLane = memo(function CameraLane({ lane, width, landing, onPlay, onTell }: CameraLaneProps) {
  const { colors, line } = usePalette();
  const styles = usePaletteStyles(makeStyles);
  const { cameraName, segments } = lane;
  const boxes = laneLayout(segments, width, MIN_SEGMENT_WIDTH, line.rule);
  const empty = segments.length === 0;
  return (
    <View style={styles.lane}>
      <StyledText
        variant="mono"
        numberOfLines={1}
        color={empty ? colors.textTertiary : colors.textPrimary}
        style={styles.name}
      >
        {cameraName.toLocaleUpperCase()}
      </StyledText>
      <View style={[styles.track, { width }]}>
        {RULER_HOURS.slice(1, -1).map((hour) => (
          <View key={hour} style={[styles.hourRule, { left: rulerFrac(hour) * width }]} />
        ))}
        {empty && (
          <StyledText
            variant="caption"
            color={colors.textTertiary}
            tKey={CLIP_COPY.emptyLane}
            style={styles.emptyText}
          />
        )}
        {segments.map(({ clip }, index) => (
          <SegmentBox
            key={clip.id}
            clip={clip}
            box={boxes[index]}
            lands={clip.id === landing}
            onPlay={onPlay}
            onTell={onTell}
          />
        ))}
      </View>
    </View>
  );
});

function SegmentBox({
  clip,
  box,
  lands,
  onPlay,
  onTell,
}: Pick<CameraLaneProps, 'onPlay' | 'onTell'> & {
  clip: SightClip;
  box: { left: number; width: number } | undefined;
  lands: boolean;
}) {
  const styles = usePaletteStyles(makeStyles);
  return (
    <Focusable
      hasTVPreferredFocus={useBlockFocusSettled() && lands}
      onFocus={() => onTell(clip)}
      onPress={() => onPlay(clip)}
      accessibilityRole="button"
      accessibilityLabel={clip.cameraName}
      style={[styles.segment, box]}
      focusedStyle={styles.segmentLit}
    />
  );
}

function makeStyles({ colors, line, space }: Palette) {
  return StyleSheet.create({
    hour: { position: 'absolute', top: 0, bottom: 0, width: HOUR_WIDTH, justifyContent: 'space-between' },
    lastHour: { right: 0, alignItems: 'flex-end' },
    tick: { width: line.hair, height: space.xs, backgroundColor: colors.textTertiary },
    lane: {
      flexDirection: 'row',
      alignItems: 'center',
      height: LANE_HEIGHT,
      borderBottomWidth: line.hair,
      borderBottomColor: colors.rule,
    },
    name: { width: LANE_LABEL_WIDTH, paddingRight: space.md },
    track: { height: LANE_HEIGHT - 2 * space.md, justifyContent: 'center' },
    hourRule: { position: 'absolute', top: 0, bottom: 0, width: line.hair, backgroundColor: colors.rule },
    emptyText: { paddingLeft: space.sm },
    segment: { position: 'absolute', top: 0, bottom: 0, backgroundColor: colors.primary },
    segmentLit: { backgroundColor: colors.primaryStrong },
  });
}

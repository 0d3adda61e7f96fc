import { memo, useCallback } from 'react';
import { StyleSheet, View } from 'react-native';
import { formatTime } from '@/kit';
import { type GlidePeek, Glider } from '@/phone/kit/seek-bar';
import { type Cell, useCell } from '@/player/engine/cell';
import { usePlayTime } from '@/player/engine/play-time';
import type { PlayTime } from '@/player/engine/playback.types';
import { aheadShare } from '@/player/engine/start-and-end';
import { PeekStrip } from '@/player/engine/stream/peek-strip';
import type { PeekFrame } from '@/player/engine/stream/peek-track';

const TILE = { width: 176, height: 99 };

const styles = StyleSheet.create({ above: { position: 'absolute', top: 0, left: 0, right: 0 } });

interface SeekRowProps {
  /** What the bar shows. */
  time: PlayTime;
  /** Whether a held key searches. */
  sweeping: Cell<boolean>;
  /** How far a programme on air can be reached, as a share of the bar. */
  marker?: number;
  frames: readonly PeekFrame[];
  stepSec: number;
  onStep: (seconds: number) => void;
  onGlideStart: () => void;
  onGlideEnd: (sec: number | null) => void;
}

/** The seek bar of a recording; of the player's controls it alone is drawn as time passes. */
export const SeekRow = memo(function SeekRow({
  time,
  sweeping,
  marker,
  frames,
  stepSec,
  onStep,
  onGlideStart,
  onGlideEnd,
}: SeekRowProps) {
  const { position, duration, bufferedSec } = usePlayTime(time);
  const searching = useCell(sweeping);
  const seekable = duration > 0;
  const peek = useCallback(
    ({ fraction, barWidth, gliding }: GlidePeek) =>
      (gliding || searching) && (
        <View pointerEvents="none" style={styles.above}>
          <PeekStrip frames={frames} sec={fraction * duration} fraction={fraction} barWidth={barWidth} tile={TILE} />
        </View>
      ),
    [frames, duration, searching],
  );
  return (
    <Glider
      look="media"
      fraction={seekable ? position / duration : 0}
      buffered={aheadShare(bufferedSec, position, duration)}
      marker={marker}
      position={formatTime(Math.max(0, position))}
      duration={formatTime(duration)}
      cursorSec={position}
      durationSec={duration}
      jumpStepSec={stepSec}
      seekable={seekable}
      onJumpBy={onStep}
      onGlideStart={onGlideStart}
      onGlideEnd={(share) => onGlideEnd(share && share * duration)}
      peek={peek}
    />
  );
});

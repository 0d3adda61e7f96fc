import { memo } from 'react';
import { StyleSheet, View } from 'react-native';
import { SIGHT_COPY } from '@/cameras/copy';
import { askDiscardClip } from '@/cameras/leave-questions';
import { formatClipSize } from '@/cameras/sight-records';
import type { SightClip } from '@/cameras/sights.types';
import { CLIP_TIME_FORMAT } from '@/cameras/timeline';
import { useDateFormat, useTexts } from '@/foundation';
import { Focusable, formatTime, type Palette, StyledText, usePalette, usePaletteStyles } from '@/kit';
import { StashProgressRing } from '@/phone/downloads/progress-ring';
import { IconPress } from '@/phone/kit/icon-press';
import { useClipStash } from './clip-stash';

const GLYPH = 20;

function makeStyles({ colors, controlHeight, line, space }: Palette) {
  return StyleSheet.create({
    row: {
      flexDirection: 'row',
      alignItems: 'center',
      marginHorizontal: space.md,
      borderBottomWidth: line.hair,
      borderBottomColor: colors.rule,
    },
    play: { flex: 1, flexDirection: 'row', alignItems: 'center', gap: space.md, paddingVertical: space.sm },
    time: { minWidth: 44 },
    words: { flex: 1 },
    button: { alignItems: 'center', justifyContent: 'center', width: 44, height: controlHeight },
  });
}

interface ClipRowProps {
  recording: SightClip;
  onPlay: (recording: SightClip) => void;
}

/** One recording with all that can be done about it. */
export const ClipRow = memo(function ClipRow({ recording, onPlay }: ClipRowProps) {
  const t = useTexts();
  const { colors } = usePalette();
  const styles = usePaletteStyles(makeStyles);
  const time = useDateFormat(CLIP_TIME_FORMAT);
  const { available, item, enqueuing, caption, press } = useClipStash(recording);
  const { cameraName, startedAt, durationSec, sizeBytes } = recording;
  // Received records aren't checked.
  const facts = [formatTime(durationSec), Number.isFinite(sizeBytes) && formatClipSize(sizeBytes, t)];
  return (
    <View style={styles.row}>
      <Focusable
        style={styles.play}
        accessibilityRole="button"
        accessibilityLabel={cameraName}
        onPress={() => onPlay(recording)}
      >
        <StyledText variant="mono" style={styles.time}>
          {time.format(startedAt)}
        </StyledText>
        <View style={styles.words}>
          <StyledText variant="subtitle" numberOfLines={1}>
            {cameraName}
          </StyledText>
          <StyledText variant="mono" muted numberOfLines={1}>
            {facts.filter(Boolean).join(' / ')}
          </StyledText>
        </View>
      </Focusable>
      {available && (
        <Focusable style={styles.button} accessibilityRole="button" accessibilityLabel={caption} onPress={press}>
          <StashProgressRing item={item} enqueuing={enqueuing} size={GLYPH} idleTint={colors.textSecondary} />
        </Focusable>
      )}
      <IconPress
        icon="trash"
        size={GLYPH}
        tint={colors.textSecondary}
        style={styles.button}
        label={t(SIGHT_COPY.delete)}
        onPress={() => askDiscardClip(recording)}
      />
    </View>
  );
});

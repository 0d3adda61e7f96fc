import { memo } from 'react';
import { StyleSheet, View } from 'react-native';
import { airingRangeText, airingTimes, type ClockFormat } from '@/features/stations/airing-texts';
import type { Rerun } from '@/features/stations/records.types';
import { Focusable, type Palette, Photo, StyledText, useCardFocus, usePaletteStyles } from '@/kit';

const IMAGE_W = 208;
const IMAGE_H = 117;

export interface ProgrammeRowProps {
  rerun: Rerun;
  rowKey: string;
  prefersFocus: boolean;
  fallbackTitle: string;
  /** The station's logo. */
  fallbackImage: string | null;
  clock: ClockFormat;
  onFocusRow: (key: string) => void;
  onPlay: (rerun: Rerun) => void;
}

/** A past programme. */
export const ProgrammeRow = memo(function ProgrammeRow({
  rerun,
  rowKey,
  prefersFocus,
  fallbackTitle,
  fallbackImage,
  clock,
  onFocusRow,
  onPlay,
}: ProgrammeRowProps) {
  const styles = usePaletteStyles(makeStyles);
  const focus = useCardFocus({ prefers: prefersFocus, onFocus: () => onFocusRow(rowKey) });
  const title = rerun.title.trim() || fallbackTitle;
  const range = airingRangeText(airingTimes(rerun, clock));
  return (
    <Focusable
      {...focus}
      accessibilityRole="button"
      accessibilityLabel={range ? `${title}, ${range}` : title}
      onPress={() => onPlay(rerun)}
      style={styles.row}
      focusedStyle={styles.lit}
    >
      <Photo
        url={rerun.still ?? fallbackImage}
        width={IMAGE_W}
        height={IMAGE_H}
        fit={rerun.still ? 'cover' : 'contain'}
      />
      <View style={styles.words}>
        <StyledText numberOfLines={1} style={styles.title}>
          {title}
        </StyledText>
        {rerun.about ? (
          <StyledText variant="caption" muted numberOfLines={2} style={styles.about}>
            {rerun.about}
          </StyledText>
        ) : null}
      </View>
      {range ? (
        <StyledText variant="caption" muted numberOfLines={1}>
          {range}
        </StyledText>
      ) : null}
    </Focusable>
  );
});

function makeStyles({ colors, radius, spacing }: Palette) {
  return StyleSheet.create({
    row: {
      flexDirection: 'row',
      alignItems: 'center',
      gap: spacing(4),
      margin: spacing(1.5),
      padding: spacing(2),
      borderRadius: radius.soft,
    },
    lit: { backgroundColor: colors.surface },
    words: { flex: 1 },
    title: { fontWeight: '700' },
    about: { marginTop: spacing(1) },
  });
}

import { memo, useMemo } from 'react';
import { StyleSheet, View } from 'react-native';
import { numberedChapterTitle } from '@/features/reels/play-labels';
import type { Chapter, SagaDetail } from '@/features/reels/records.types';
import { chapterShare, isChapterDone } from '@/features/reels/saga-marks';
import { useTexts } from '@/foundation';
import {
  Focusable,
  Icon,
  type Palette,
  Photo,
  ProgressBar,
  StyledText,
  tintWithAlpha,
  usePalette,
  usePaletteStyles,
} from '@/kit';
import { useCatalogStash } from '@/phone/downloads/catalog-stash';
import { chapterStashPlan } from '@/phone/downloads/plans';
import { StashProgressRing } from '@/phone/downloads/progress-ring';
import { COPY } from '@/phone/kit/copy';
import { chapterCaption, chapterSubtitle } from '@/phone/streaming/reels/labels';
import { WatchToggle } from './detail-parts';
import { CHAPTER_THUMB, CHAPTER_TRACK_ALPHA } from './layout';

interface ChapterRowProps {
  saga: SagaDetail;
  chapter: Chapter;
  /** The series' picture, for a chapter without one. */
  art: string | null;
  dateLabel: (date: Date) => string;
  onPlay: (chapter: Chapter) => void;
  onMark: (chapter: Chapter, watched: boolean) => void;
}

function makeStyles({ colors, radius, spacing }: Palette) {
  return StyleSheet.create({
    row: { flexDirection: 'row', gap: spacing(3), paddingHorizontal: spacing(4), paddingVertical: spacing(2) },
    still: {
      ...CHAPTER_THUMB,
      alignItems: 'center',
      justifyContent: 'center',
      overflow: 'hidden',
      borderRadius: radius.art,
      backgroundColor: colors.surfaceVariant,
    },
    photo: { position: 'absolute', top: 0, left: 0 },
    bar: { position: 'absolute', left: spacing(1), right: spacing(1), bottom: spacing(1) },
    texts: { flex: 1, justifyContent: 'center', gap: spacing(1) },
    plot: { lineHeight: 16 },
    stash: { alignSelf: 'center' },
  });
}

export const ChapterRow = memo(function ChapterRow({ saga, chapter, art, dateLabel, onPlay, onMark }: ChapterRowProps) {
  const t = useTexts();
  const { colors } = usePalette();
  const styles = usePaletteStyles(makeStyles);
  const title = numberedChapterTitle(chapter, t);
  const caption = chapterCaption(saga, chapter, t, dateLabel);
  const share = chapterShare(saga, chapter);
  const done = isChapterDone(saga, chapter);
  return (
    <View style={styles.row}>
      <Focusable
        style={styles.still}
        accessibilityRole="button"
        accessibilityLabel={title}
        onPress={() => onPlay(chapter)}
      >
        <Photo
          url={chapter.stillUrl ?? art}
          fallbackUrl={art}
          title={chapter.title}
          radius={0}
          style={styles.photo}
          {...CHAPTER_THUMB}
        />
        <View>
          <Icon name="play" size={26} color={colors.onMedia} />
        </View>
        {share > 0 ? (
          <ProgressBar
            look="media"
            fraction={share}
            height={3}
            fillColor={colors.accent}
            trackColor={tintWithAlpha(colors.onMedia, CHAPTER_TRACK_ALPHA)}
            style={styles.bar}
          />
        ) : null}
      </Focusable>
      <View style={styles.texts}>
        <StyledText numberOfLines={2}>{title}</StyledText>
        {caption ? (
          <StyledText variant="caption" muted>
            {caption}
          </StyledText>
        ) : null}
        {chapter.plot ? (
          <StyledText variant="caption" muted numberOfLines={3} style={styles.plot}>
            {chapter.plot}
          </StyledText>
        ) : null}
        <WatchToggle
          size={14}
          watched={done}
          watchedLabel={t(COPY.watched)}
          markLabel={t(COPY.markWatched)}
          onPress={() => onMark(chapter, !done)}
        />
      </View>
      <ChapterStash saga={saga} chapter={chapter} />
    </View>
  );
});

function ChapterStash({ saga, chapter }: Pick<ChapterRowProps, 'saga' | 'chapter'>) {
  const t = useTexts();
  const { colors } = usePalette();
  const styles = usePaletteStyles(makeStyles);
  const plan = useMemo(() => chapterStashPlan(saga, chapter, chapterSubtitle(chapter, t)), [saga, chapter, t]);
  const { shown, item, busy, caption, press } = useCatalogStash(plan);
  if (!shown) return null;
  return (
    <Focusable
      style={styles.stash}
      hitSlop={10}
      accessibilityRole="button"
      accessibilityLabel={caption}
      onPress={press}
    >
      <StashProgressRing item={item} enqueuing={busy} size={22} look="media" idleTint={colors.textSecondary} />
    </Focusable>
  );
}

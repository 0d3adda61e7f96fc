import { type ReactElement, useCallback, useMemo } from 'react';
import { FlatList, StyleSheet, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { i18n, useTexts } from '@/foundation';
import { CoverCard, Focusable, Icon, Page, type Palette, StyledText, usePalette, usePaletteStyles } from '@/kit';
import { COPY } from '@/phone/kit/copy';
import { CoverStrip } from '@/phone/kit/cover-strip';
import { IconPress } from '@/phone/kit/icon-press';
import { SHELF_CARD } from '../streaming/reels/layout';
import { STASH_COPY } from './copy';
import { useStashGradePreference } from './grade-prompt';
import { useStashOwner } from './owner';
import { shelfStashes } from './plans';
import type { StashItem } from './stash.types';
import { StashRow } from './stash-row';
import { useStashes } from './stashes';
import { progressShare, stashButtonCaption } from './status-texts';

const idOf = ({ id }: StashItem) => id;

/** The episodes of one series are told apart by their numbers, which no long name may push out. */
function cardCaption(item: StashItem): string {
  const { ref } = item;
  const caption = stashButtonCaption(item);
  return ref?.kind === 'chapter'
    ? `${i18n.t(COPY.chapterAt, { arc: ref.arc, chapter: ref.chapter })} · ${caption}`
    : caption;
}

function makeStyles({ colors, line, radius, space, spacing }: Palette) {
  return StyleSheet.create({
    head: { flexDirection: 'row', alignItems: 'center', gap: spacing(1), minHeight: 56, paddingHorizontal: spacing(4) },
    back: { padding: spacing(2), marginLeft: -spacing(2) },
    title: { flex: 1 },
    section: { marginHorizontal: spacing(4), marginBottom: spacing(1) },
    rule: { height: line.hair, marginHorizontal: spacing(4), backgroundColor: colors.rule },
    chip: {
      flexDirection: 'row',
      alignItems: 'center',
      alignSelf: 'flex-start',
      gap: spacing(1.5),
      minHeight: 32,
      marginHorizontal: spacing(4),
      marginBottom: spacing(4),
      paddingHorizontal: spacing(3),
      borderRadius: radius.round,
      backgroundColor: colors.surfaceVariant,
    },
    empty: { alignItems: 'center', gap: space.sm, padding: space.xl, paddingTop: space.xxxl },
    centered: { textAlign: 'center' },
  });
}

export interface StashShelfProps {
  onPlay: (item: StashItem) => void;
  /** Opens the title of a download. */
  onOpen?: (item: StashItem) => void;
  onBack?: () => void;
  /** Without a line: only what can be played. */
  onlyPlayable?: boolean;
  /** Stands between the head and the list. */
  banner?: ReactElement;
}

/** The films and episodes that the signed-in account keeps on this device. */
export default function StashShelf({ onPlay, onOpen, onBack, onlyPlayable = false, banner }: StashShelfProps) {
  const t = useTexts();
  const styles = usePaletteStyles(makeStyles);
  const { bottom } = useSafeAreaInsets();
  const { spacing } = usePalette();
  const owner = useStashOwner();
  const items = useStashes();
  const { rows, active } = useMemo(() => shelfStashes(items, onlyPlayable, owner), [items, onlyPlayable, owner]);
  const untitled = t(STASH_COPY.untitled);
  const drawRow = useCallback(
    ({ item }: { item: StashItem }) => <StashRow item={item} onPlay={onPlay} onOpen={onOpen} untitled={untitled} />,
    [onPlay, onOpen, untitled],
  );
  const drawCard = useCallback(
    (item: StashItem) => (
      <CoverCard
        url={item.posterPath ?? item.posterUrl}
        {...SHELF_CARD}
        title={item.title || untitled}
        caption={cardCaption(item)}
        progress={progressShare(item)}
        onPress={onOpen && (() => onOpen(item))}
      />
    ),
    [onOpen, untitled],
  );
  return (
    <Page edges={['top', 'left', 'right']}>
      <View style={styles.head}>
        {onBack && (
          <IconPress icon="chevron-left" size={26} style={styles.back} label={t(STASH_COPY.back)} onPress={onBack} />
        )}
        <StyledText variant="title" numberOfLines={1} accessibilityRole="header" style={styles.title}>
          {t(STASH_COPY.downloads)}
        </StyledText>
      </View>
      {banner}
      <FlatList
        data={rows}
        keyExtractor={idOf}
        renderItem={drawRow}
        ItemSeparatorComponent={Rule}
        contentContainerStyle={{ paddingBottom: bottom + spacing(6) }}
        ListHeaderComponent={
          <>
            {!onlyPlayable && <SavedGradeChip />}
            {active.length > 0 && (
              <CoverStrip title={t(STASH_COPY.inProgress)} data={active} keyExtractor={idOf} renderItem={drawCard} />
            )}
            {rows.length > 0 && (
              <StyledText variant="heading" accessibilityRole="header" style={styles.section}>
                {t(STASH_COPY.onDevice)}
              </StyledText>
            )}
          </>
        }
        ListEmptyComponent={StashShelfEmpty}
      />
    </Page>
  );
}

function Rule() {
  const styles = usePaletteStyles(makeStyles);
  return <View style={styles.rule} />;
}

/** The quality that is no longer asked for; a press forgets it. */
function SavedGradeChip() {
  const t = useTexts();
  const styles = usePaletteStyles(makeStyles);
  const { savedHeight, clear } = useStashGradePreference();
  if (savedHeight === null) return null;
  const text = t(STASH_COPY.savedGrade, { grade: `${savedHeight}p` });
  return (
    <Focusable style={styles.chip} accessibilityRole="button" accessibilityLabel={text} onPress={clear}>
      <Icon name="sliders" size={14} />
      <StyledText variant="caption">{text}</StyledText>
    </Focusable>
  );
}

function StashShelfEmpty() {
  const t = useTexts();
  const { colors } = usePalette();
  const styles = usePaletteStyles(makeStyles);
  return (
    <View style={styles.empty}>
      <Icon name="download" size={56} color={colors.surfaceVariant} />
      <StyledText variant="heading" style={styles.centered}>
        {t(STASH_COPY.none)}
      </StyledText>
      <StyledText muted style={styles.centered}>
        {t(STASH_COPY.noneBody)}
      </StyledText>
    </View>
  );
}

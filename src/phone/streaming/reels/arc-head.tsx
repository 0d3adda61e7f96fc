import { useMemo, useState } from 'react';
import { StyleSheet, View } from 'react-native';
import type { Chapter, SagaDetail } from '@/features/reels/records.types';
import { arcIsWatched } from '@/features/reels/saga-marks';
import { useMarkArc } from '@/features/reels/state';
import { useTexts } from '@/foundation';
import { Focusable, Icon, type Palette, StyledText, usePalette, usePaletteStyles } from '@/kit';
import { useArcStash } from '@/phone/downloads/catalog-stash';
import { chapterStashPlan } from '@/phone/downloads/plans';
import { COPY } from '@/phone/kit/copy';
import { PickSheet } from '@/phone/kit/pick-sheet';
import { chapterSubtitle } from '@/phone/streaming/reels/labels';
import { WatchToggle } from './detail-parts';

interface ArcHeadProps {
  saga: SagaDetail;
  /** The number of the season that is shown. */
  arc: number;
  chapters: readonly Chapter[];
  onPick: (arc: number) => void;
}

function makeStyles({ spacing }: Palette) {
  return StyleSheet.create({
    head: { gap: spacing(3) },
    name: { flexDirection: 'row', alignItems: 'center', alignSelf: 'flex-start', gap: spacing(1) },
    bold: { fontWeight: '700' },
    actions: {
      flexDirection: 'row',
      flexWrap: 'wrap',
      alignItems: 'center',
      justifyContent: 'flex-end',
      columnGap: spacing(4),
      rowGap: spacing(3),
    },
    stash: { flexDirection: 'row', alignItems: 'center', marginRight: 'auto', gap: spacing(1.5) },
  });
}

/** Names the season, and marks, downloads or changes it. */
export function ArcHead({ saga, arc, chapters, onPick }: ArcHeadProps) {
  const t = useTexts();
  const styles = usePaletteStyles(makeStyles);
  const [picking, setPicking] = useState(false);
  const { mark } = useMarkArc(saga.id);
  const watched = arcIsWatched(saga, arc);
  const name = t(COPY.arc, { number: arc });
  const title = <StyledText style={styles.bold}>{name}</StyledText>;
  const options = saga.arcs.map(({ number }) => ({ key: String(number), label: t(COPY.arc, { number }) }));
  return (
    <View style={styles.head}>
      {saga.arcs.length > 1 ? (
        <Focusable
          style={styles.name}
          hitSlop={8}
          accessibilityRole="button"
          accessibilityLabel={name}
          accessibilityHint={t(COPY.pickArc)}
          onPress={() => setPicking(true)}
        >
          {title}
          <Icon name="chevron-down" size={20} />
        </Focusable>
      ) : (
        title
      )}
      <View style={styles.actions}>
        <ArcStash saga={saga} chapters={chapters} />
        <WatchToggle
          watched={watched}
          watchedLabel={t(COPY.arcWatched)}
          markLabel={t(COPY.markArc)}
          onPress={() => {
            // The season stays, so that the mark can be taken back.
            onPick(arc);
            mark(arc, !watched);
          }}
        />
      </View>
      <PickSheet
        look="center"
        visible={picking}
        title={t(COPY.pickArc)}
        options={options}
        selectedKey={String(arc)}
        onSelect={(key) => {
          setPicking(false);
          onPick(Number(key));
        }}
        onClose={() => setPicking(false)}
      />
    </View>
  );
}

function ArcStash({ saga, chapters }: Pick<ArcHeadProps, 'saga' | 'chapters'>) {
  const t = useTexts();
  const { colors } = usePalette();
  const styles = usePaletteStyles(makeStyles);
  const plans = useMemo(
    () => chapters.map((chapter) => chapterStashPlan(saga, chapter, chapterSubtitle(chapter, t))),
    [saga, chapters, t],
  );
  const { shown, caption, disabled, press } = useArcStash(plans);
  if (!shown) return null;
  return (
    <Focusable
      style={styles.stash}
      hitSlop={8}
      disabled={disabled}
      accessibilityRole="button"
      accessibilityLabel={caption}
      accessibilityState={{ disabled }}
      onPress={press}
    >
      <Icon name="download" size={16} color={colors.textSecondary} />
      <StyledText variant="caption" muted>
        {caption}
      </StyledText>
    </Focusable>
  );
}

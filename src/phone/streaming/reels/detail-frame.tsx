import { StyleSheet, View } from 'react-native';
import type { TitleRecord } from '@/features/reels/records.types';
import { trailerShowing } from '@/features/reels/title-routes';
import { useTexts } from '@/foundation';
import { type Palette, Spinner, StyledText, usePaletteStyles } from '@/kit';
import { metaBadges } from '@/phone/streaming/reels/labels';
import type { Showing } from '@/player/engine/showing.types';
import { ActionStrip } from './action-strip';
import { DetailHero } from './detail-hero';
import { MetaBadges } from './detail-parts';

const META_MIN_WIDTH = 116;

export interface TitleLayerProps {
  id: string;
  onBack: () => void;
  onPlay: (showing: Showing) => void;
}

function makeStyles({ spacing }: Palette) {
  return StyleSheet.create({
    body: { gap: spacing(4), paddingHorizontal: spacing(4), paddingTop: spacing(2) },
    // The popover of the ratings reaches out of it, over the picture and the title.
    meta: { zIndex: 1, flexDirection: 'row', flexWrap: 'wrap', alignItems: 'flex-start', gap: spacing(2) },
    // With large text the buttons have a line of their own, or words would break.
    metaTexts: { flex: 1, minWidth: META_MIN_WIDTH, gap: spacing(2) },
  });
}

export const useDetailStyles = () => usePaletteStyles(makeStyles);

/** The way back is there before the title is. */
export function DetailLoading({ onBack }: { onBack: () => void }) {
  return (
    <>
      <DetailHero art={null} onBack={onBack} />
      <Spinner />
    </>
  );
}

export function MetaRow({
  detail,
  meta,
  onPlay,
}: {
  detail: TitleRecord;
  meta: string | null;
  onPlay: (showing: Showing) => void;
}) {
  const t = useTexts();
  const styles = useDetailStyles();
  const trailer = trailerShowing(detail);
  return (
    <View style={styles.meta}>
      <View style={styles.metaTexts}>
        {meta ? (
          <StyledText variant="caption" muted>
            {meta}
          </StyledText>
        ) : null}
        <MetaBadges badges={metaBadges(detail.facts, t)} />
      </View>
      <ActionStrip detail={detail} onTrailer={trailer ? () => onPlay(trailer) : undefined} />
    </View>
  );
}

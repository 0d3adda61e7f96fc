import { StyleSheet, View } from 'react-native';
import type { CatalogueCard } from '@/features/catalogue/records.types';
import { HOME_COPY } from '@/features/home/copy';
import type { HubState } from '@/features/home/state';
import { useTexts } from '@/foundation';
import { type Palette, StyledText, usePaletteStyles } from '@/kit';
import { CardGrid } from '@/phone/kit/card-grid';
import { DiscoverTile } from '../tiles/hub-tiles';
import { HubScroll } from './hub-scroll';

function makeStyles({ spacing }: Palette) {
  return StyleSheet.create({
    words: { alignItems: 'center', gap: spacing(2), paddingHorizontal: spacing(6), paddingBottom: spacing(6) },
    line: { textAlign: 'center' },
    empty: { flex: 1, justifyContent: 'center' },
  });
}

const cardId = ({ id }: CatalogueCard) => id;
const drawCard = (item: CatalogueCard, width: number, height: number) => (
  <DiscoverTile item={item} width={width} height={height} />
);

/** Something to begin with, for a viewer who has watched nothing yet. */
export function HubDiscover({ discover: { reels, sagas } }: Pick<HubState, 'discover'>) {
  const t = useTexts();
  const styles = usePaletteStyles(makeStyles);
  return (
    <HubScroll>
      <View style={styles.words}>
        <StyledText variant="heading" accessibilityRole="header" style={styles.line}>
          {t(HOME_COPY.welcome)}
        </StyledText>
        <StyledText muted style={styles.line}>
          {t(HOME_COPY.emptyText)}
        </StyledText>
        <StyledText style={styles.line}>{t(HOME_COPY.begin)}</StyledText>
      </View>
      {reels.length > 0 && (
        <CardGrid title={t(HOME_COPY.reels)} data={reels} keyExtractor={cardId} renderItem={drawCard} />
      )}
      {sagas.length > 0 && (
        <CardGrid title={t(HOME_COPY.sagas)} data={sagas} keyExtractor={cardId} renderItem={drawCard} />
      )}
    </HubScroll>
  );
}

export function HubEmpty() {
  const t = useTexts();
  const styles = usePaletteStyles(makeStyles);
  return (
    <View style={[styles.words, styles.empty]}>
      <StyledText variant="heading" accessibilityRole="header" style={styles.line}>
        {t(HOME_COPY.emptyTitle)}
      </StyledText>
      <StyledText muted style={styles.line}>
        {t(HOME_COPY.emptyText)}
      </StyledText>
    </View>
  );
}

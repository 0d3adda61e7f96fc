import { useCallback, useMemo, useRef, useState } from 'react';
import { StyleSheet, TVFocusGuideView, View } from 'react-native';
import { distinctById, useTexts } from '@/foundation';
import { type FocusNode, Spinner, useFocusSettled, usePalette, useQueryFault } from '@/kit';
import {
  asDestinations,
  LoungeNotice,
  LoungePosterGrid,
  LoungeRetry,
  retryFace,
  useFocusLanding,
  useLoungeEntry,
  useLoungeGuideTargets,
} from '@/lounge';
import { TV_TEXT } from '../copy';
import { useLiveSnag } from '../fault-notes';
import type { Sort } from '../queries';
import type { Station } from '../records.types';
import { useStationPages } from '../state';
import { STATION_CARD_W, stationCardHeight } from './browse-layout';
import { type PlayStation, useListPlay } from './list-play';
import { useDrawStation } from './station-card';
import { useGridCards } from './station-cards';

interface CategoryGridProps {
  categoryId: number;
  subCategoryId: number | null;
  sort: Sort;
  /** The first card may take focus by itself. */
  mayClaim: boolean;
  /** Takes the first card. */
  leadRef: (node: FocusNode | null) => void;
  onFocusStation: (key: string, station: Station) => void;
  /** Takes what the hero shows before anything had focus. */
  seed: (station: Station) => void;
  onPlay: PlayStation;
}

/** The stations of one category, or of a part of it. */
export function CategoryGrid(props: CategoryGridProps) {
  const { categoryId, subCategoryId, sort, mayClaim, leadRef, onFocusStation, seed, onPlay } = props;
  const t = useTexts();
  const palette = usePalette();
  const { query, stations, fetchMore } = useStationPages({ categoryId, sort, subCategoryId });
  const listed = useMemo(() => distinctById(stations), [stations]);

  const [lead, setLead] = useState<FocusNode | null>(null);
  const [host, setHost] = useState<FocusNode | null>(null);
  const claim = useLoungeEntry();
  const firstRef = useCallback(
    (node: FocusNode | null) => {
      setLead(node);
      claim(node);
      leadRef(node);
    },
    [claim, leadRef],
  );

  const { keyOf, drawCard } = useGridCards({
    categoryId,
    subCategoryId,
    stations: listed,
    mayClaim,
    firstRef,
    onFocusStation,
    seed,
    draw: useDrawStation(useListPlay(onPlay, listed)),
  });

  const { showError, retry } = useQueryFault(query, listed.length === 0);
  const footnote = useLiveSnag('stations', showError, query.error);
  const [tries, setTries] = useState(0);
  const retryNode = useRef<FocusNode>(null);
  const landing = useFocusLanding(retryNode, retryFace(showError, `${tries}`), useFocusSettled());
  const targets = useLoungeGuideTargets(lead, host);

  if (showError) {
    return (
      <LoungeRetry
        text={t(TV_TEXT.categoryFault)}
        footnote={footnote ?? undefined}
        retryRef={(node) => {
          retryNode.current = node;
        }}
        preferred={landing.lands}
        onFocus={landing.arrive}
        onRetry={() => {
          setTries(tries + 1);
          retry();
        }}
      />
    );
  }
  if (query.isPending) return <Spinner />;
  if (listed.length === 0) return <LoungeNotice muted text={t(TV_TEXT.categoryEmpty)} />;
  return (
    <TVFocusGuideView trapFocusRight destinations={asDestinations(targets)} style={styles.fill}>
      <View ref={setHost} collapsable={false} style={styles.fill}>
        <LoungePosterGrid
          data={listed}
          itemWidth={STATION_CARD_W + palette.spacing(3)}
          rowHeight={stationCardHeight(palette) + palette.spacing(4)}
          gap={0}
          keyExtractor={keyOf}
          renderItem={drawCard}
          onEndReached={query.hasNextPage ? fetchMore : undefined}
          isFetchingMore={query.isFetchingNextPage}
        />
      </View>
    </TVFocusGuideView>
  );
}

const styles = StyleSheet.create({ fill: { flex: 1 } });

import { useMemo } from 'react';
import { TV_TEXT } from '@/features/stations/copy';
import type { Sort } from '@/features/stations/queries';
import type { RerunStation } from '@/features/stations/records.types';
import { type CardPlace, useGridCards } from '@/features/stations/screens/station-cards';
import { distinctById, useTexts } from '@/foundation';
import { Spinner, useFocusSettled, usePalette, useQueryFault } from '@/kit';
import { LoungeNotice, LoungePosterGrid, LoungeRetry, useLoungeEntry } from '@/lounge';
import { useRerunStations } from '../state';
import { RERUN_CARD_W, rerunCardHeight } from './shelf-layout';
import { type OpenReruns, useDrawRerunStation } from './station-card';

interface RerunGridProps extends Pick<CardPlace<RerunStation>, 'onFocusStation'> {
  categoryId: number;
  sort: Sort;
  /** It may take focus by itself. */
  mayClaim: boolean;
  /** Takes what the hero shows before anything had focus. */
  seed: (station: RerunStation) => void;
  onOpen: OpenReruns;
}

/** The catch-up stations of one category. */
export function RerunGrid({ categoryId, sort, mayClaim, onFocusStation, seed, onOpen }: RerunGridProps) {
  const t = useTexts();
  const palette = usePalette();
  const { spacing } = palette;
  const { query, stations, fetchMore } = useRerunStations(categoryId, sort);
  const listed = useMemo(() => distinctById(stations), [stations]);

  const { keyOf, drawCard } = useGridCards({
    categoryId,
    stations: listed,
    mayClaim,
    firstRef: useLoungeEntry(),
    onFocusStation,
    seed,
    draw: useDrawRerunStation(onOpen),
  });

  const { showError, retry } = useQueryFault(query, listed.length === 0);
  const claims = useFocusSettled(showError && mayClaim);
  if (showError) {
    return <LoungeRetry text={t(TV_TEXT.categoryFault)} preferred={claims} onRetry={retry} />;
  }
  if (query.isPending) return <Spinner />;
  if (listed.length === 0) return <LoungeNotice muted text={t(TV_TEXT.categoryEmpty)} />;
  return (
    <LoungePosterGrid
      data={listed}
      itemWidth={RERUN_CARD_W + spacing(3)}
      rowHeight={rerunCardHeight(palette) + spacing(4)}
      gap={0}
      keyExtractor={keyOf}
      renderItem={drawCard}
      onEndReached={query.hasNextPage ? fetchMore : undefined}
      isFetchingMore={query.isFetchingNextPage}
    />
  );
}

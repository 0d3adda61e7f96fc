import { memo, useEffect, useMemo } from 'react';
import type { Sort } from '@/features/stations/queries';
import type { RerunCategory, RerunStation } from '@/features/stations/records.types';
import { distinctById } from '@/foundation';
import { usePalette } from '@/kit';
import { LoungeRail, type RailFocus, type RailReporters, useRailReport } from '@/lounge';
import { useRerunStations } from '../state';
import { RERUN_CARD_W, RERUN_LOGO, rerunCardHeight } from './shelf-layout';
import { type RerunCardActions, useRerunCards } from './station-card';

export interface RerunRailProps extends RailReporters<number>, RailFocus, RerunCardActions {
  category: RerunCategory;
  sort: Sort;
  /** Only the first rail gets it: what the hero shows before anything had focus. */
  seed: ((station: RerunStation) => void) | undefined;
}

/** The catch-up stations of a category. Drawn again only for what happens in its own rail. */
export const RerunRail = memo(function RerunRail({
  category: { id, name },
  sort,
  seed,
  firstRef,
  preferredKey,
  onKeys,
  onEmpty,
  onFocusStation,
  onOpen,
}: RerunRailProps) {
  const palette = usePalette();
  const { query, stations, fetchMore } = useRerunStations(id, sort);
  const listed = useMemo(() => distinctById(stations), [stations]);
  const { keyOf, drawCard } = useRerunCards(id, preferredKey, firstRef, { onFocusStation, onOpen });
  const lead = listed[0];
  useRailReport({ onKeys, onEmpty }, id, listed, keyOf, query.isSuccess && !lead && !query.hasNextPage);
  useEffect(() => {
    if (lead) seed?.(lead);
  }, [lead, seed]);
  if (!lead) return null;
  return (
    <LoungeRail
      title={name}
      data={listed}
      keyExtractor={keyOf}
      renderItem={drawCard}
      cardWidth={RERUN_CARD_W}
      cardHeight={rerunCardHeight(palette)}
      artOf={logoOf}
      artWidth={RERUN_LOGO}
      isFetchingMore={query.isFetchingNextPage}
      onEndReached={fetchMore}
    />
  );
});

const logoOf = ({ logo }: RerunStation) => logo;

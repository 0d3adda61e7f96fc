import { memo, useEffect, useMemo } from 'react';
import { distinctById } from '@/foundation';
import { LoungeRail, type RailFocus, type RailReporters, useRailReport } from '@/lounge';
import type { Sort } from '../queries';
import type { Station, StationCategory } from '../records.types';
import { useStationPages } from '../state';
import { STATION_CARD_W, STATION_LOGO_W, STATION_TILE_H } from './browse-layout';
import { type PlayStation, useListPlay } from './list-play';
import { stationLogo } from './station-card';
import { useStationCards } from './station-cards';

export interface CategoryRailProps extends RailReporters<number>, RailFocus {
  category: StationCategory;
  sort: Sort;
  /** Only the first rail gets it: what the hero shows before anything had focus. */
  seed: ((station: Station) => void) | undefined;
  onFocusStation: (key: string, station: Station) => void;
  onPlay: PlayStation;
}

/** The stations of a category. Drawn again only for what happens in its own rail. */
export const CategoryRail = memo(function CategoryRail({
  category: { id, name },
  sort,
  seed,
  firstRef,
  preferredKey,
  onKeys,
  onEmpty,
  onFocusStation,
  onPlay,
}: CategoryRailProps) {
  const { query, stations, fetchMore } = useStationPages({ categoryId: id, sort });
  const listed = useMemo(() => distinctById(stations), [stations]);
  const press = useListPlay(onPlay, listed);
  const { keyOf, drawCard } = useStationCards(id, preferredKey, firstRef, { onFocusStation, onPlay: press });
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
      cardWidth={STATION_CARD_W}
      cardHeight={STATION_TILE_H}
      artOf={stationLogo}
      artWidth={STATION_LOGO_W}
      isFetchingMore={query.isFetchingNextPage}
      onEndReached={fetchMore}
    />
  );
});

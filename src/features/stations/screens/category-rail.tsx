import { memo } from 'react';
import type { Sort } from '../queries';
import type { Station } from '../records.types';
import { useStationPages } from '../state';
import { STATION_CARD_W, STATION_LOGO_W, STATION_TILE_H } from './browse-layout';
import { type PlayStation, useListPlay } from './list-play';
import { useDrawStation } from './station-card';
import { StationRail, type StationRailInputs } from './station-rail';

interface CategoryRailProps extends StationRailInputs<Station> {
  sort: Sort;
  onPlay: PlayStation;
}

/** The channels of a category. Drawn again only for what happens in its own rail. */
export const CategoryRail = memo(function CategoryRail({ sort, onPlay, ...rail }: CategoryRailProps) {
  const pages = useStationPages({ categoryId: rail.category.id, sort });
  return (
    <StationRail
      {...rail}
      pages={pages}
      draw={useDrawStation(useListPlay(onPlay, pages.stations))}
      cardWidth={STATION_CARD_W}
      cardHeight={STATION_TILE_H}
      logoWidth={STATION_LOGO_W}
    />
  );
});

import { memo } from 'react';
import type { Sort } from '@/features/stations/queries';
import type { RerunStation } from '@/features/stations/records.types';
import { StationRail, type StationRailInputs } from '@/features/stations/screens/station-rail';
import { usePalette } from '@/kit';
import { useRerunStations } from '../state';
import { RERUN_CARD_W, RERUN_LOGO, rerunCardHeight } from './shelf-layout';
import { type OpenReruns, useDrawRerunStation } from './station-card';

interface RerunRailProps extends StationRailInputs<RerunStation> {
  sort: Sort;
  onOpen: OpenReruns;
}

/** The catch-up stations of a category. Drawn again only for what happens in its own rail. */
export const RerunRail = memo(function RerunRail({ sort, onOpen, ...rail }: RerunRailProps) {
  return (
    <StationRail
      {...rail}
      pages={useRerunStations(rail.category.id, sort)}
      draw={useDrawRerunStation(onOpen)}
      cardWidth={RERUN_CARD_W}
      cardHeight={rerunCardHeight(usePalette())}
      logoWidth={RERUN_LOGO}
    />
  );
});

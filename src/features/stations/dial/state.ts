import { useMemo } from 'react';
import type { StationShowing } from '@/player/engine/showing.types';
import type { Station } from '../records.types';
import { useEveryStation, useStationsByIds } from '../state';
import { dialIds, dialRows, dialStationOf, orderByIds } from './dial-rows';

/** The stations of the list in which the playing one was opened, or all there are; the playing one at least. */
export function useDialRows(showing: StationShowing): readonly Station[] {
  const { stationId, dialIds: listed } = showing;
  const ids = useMemo(() => dialIds(`${stationId}`, listed), [stationId, listed]);
  const { data, isError } = useStationsByIds(ids);
  const ordered = useMemo(() => data && orderByIds(data, ids), [data, ids]);
  const wantsAll = ids.length === 0 || isError || ordered?.length === 0;
  const { data: all } = useEveryStation('asc', wantsAll);
  const stations = wantsAll ? all : ordered;
  return useMemo(() => dialRows(stations ?? [], dialStationOf(showing)), [stations, showing]);
}

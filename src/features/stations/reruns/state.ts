import { useCallback, useEffect, useMemo } from 'react';
import type { RerunOrder } from '../rerun-days';
import { useRerunDays } from '../rerun-state';
import { rerunDaysWithRows, runsDry } from './station-days';

/** The days on which a station's programmes were kept; it looks back until it finds one. */
export function useStationReruns(stationId: string, order: RerunOrder) {
  const { query, days, loadEarlierDays } = useRerunDays(stationId, order);
  const { data, hasNextPage, isFetchNextPageError: stuck } = query;
  const shown = useMemo(() => rerunDaysWithRows(days), [days]);
  const more = hasNextPage && !runsDry(data?.pages);
  const looksOn = more && !stuck && shown.length === 0;
  useEffect(() => {
    if (looksOn) loadEarlierDays();
  }, [looksOn, loadEarlierDays]);
  const loadEarlier = useCallback(
    /** A run of days that failed is asked for again only for the viewer. */
    (asked: boolean) => {
      if (more && (asked || !stuck)) loadEarlierDays();
    },
    [more, stuck, loadEarlierDays],
  );
  return { query, days: shown, isLooking: query.isPending || looksOn, hasEarlier: more, loadEarlier };
}

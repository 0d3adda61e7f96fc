import { memo, useCallback, useMemo } from 'react';
import { FlatList } from 'react-native';
import { upcomingAcross } from '@/features/stations/airings';
import { useNowLineClock } from '@/features/stations/clocks';
import type { Airing, Station } from '@/features/stations/records.types';
import { stationShowing } from '@/features/stations/showings';
import { useShownName } from '@/features/stations/shown-name';
import { useStationWords } from '@/features/stations/words';
import { useTexts } from '@/foundation';
import { EmptyLine } from '@/phone/kit/empty-line';
import { useClockText } from '@/state';
import { COPY } from './copy';
import { ListFoot } from './list-foot';
import { LIST_WINDOW, onAirAt } from './lists';
import { LiveRow } from './live-row';
import { RowRule } from './row-rule';
import type { BoardListProps, StationWays } from './station-list';

interface Upcoming {
  station: Station;
  airing: Airing;
}

const upcomingKey = ({ station, airing }: Upcoming) => `${station.id}:${airing.startsAt}:${airing.title}`;

/** What is on and what is to come on all of them, by time. */
export function UpcomingList({
  head,
  stations,
  loadingMore,
  onEndReached,
  floatRoom,
  playStation,
}: BoardListProps & Pick<StationWays, 'playStation'>) {
  const t = useTexts();
  const now = useNowLineClock();
  const entries = useMemo(() => upcomingAcross(stations, now), [stations, now]);
  const drawRow = useCallback(
    ({ item }: { item: Upcoming }) => (
      <UpcomingRow
        station={item.station}
        airing={item.airing}
        onAir={onAirAt(item.airing, now)}
        playStation={playStation}
      />
    ),
    [now, playStation],
  );
  return (
    <FlatList
      data={entries}
      keyExtractor={upcomingKey}
      renderItem={drawRow}
      ItemSeparatorComponent={RowRule}
      keyboardShouldPersistTaps="handled"
      onEndReached={onEndReached}
      onEndReachedThreshold={0.5}
      windowSize={LIST_WINDOW}
      ListHeaderComponent={head}
      ListEmptyComponent={<EmptyLine text={t(COPY.noUpcoming)} />}
      ListFooterComponent={<ListFoot busy={loadingMore} room={floatRoom} />}
    />
  );
}

const UpcomingRow = memo(function UpcomingRow({
  station,
  airing,
  onAir,
  playStation,
}: Upcoming & { onAir: boolean } & Pick<StationWays, 'playStation'>) {
  const { noListings } = useStationWords();
  const { clock } = useClockText();
  return (
    <LiveRow
      time={clock(airing.startsAt)}
      title={airing.title.trim() || noListings}
      station={useShownName()(station)}
      onAir={onAir}
      onPress={() => playStation(stationShowing(station, station.airings))}
    />
  );
});

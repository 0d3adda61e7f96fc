import { memo, type ReactElement, useCallback } from 'react';
import { FlatList, StyleSheet, View } from 'react-native';
import { onNowLine } from '@/features/stations/airing-texts';
import { nowAndNext } from '@/features/stations/airings';
import { useNowLineClock } from '@/features/stations/clocks';
import type { Station } from '@/features/stations/records.types';
import { stationShowing } from '@/features/stations/showings';
import { useShownName } from '@/features/stations/shown-name';
import { useStationWords } from '@/features/stations/words';
import { useTexts } from '@/foundation';
import { Focusable, Icon, type Palette, usePalette, usePaletteStyles } from '@/kit';
import { EmptyLine } from '@/phone/kit/empty-line';
import type { StationShowing } from '@/player/engine/showing.types';
import { useClockText } from '@/state';
import { COPY } from './copy';
import { ListFoot } from './list-foot';
import { LIST_WINDOW } from './lists';
import { PinStar } from './pin-star';
import { RowRule } from './row-rule';
import { StationRow } from './station-row';

const stationKey = ({ id }: Station) => id;

export interface StationWays {
  playStation: (showing: StationShowing) => void;
  openListings: (station: Station) => void;
}

export interface BoardListProps {
  head: ReactElement | null;
  stations: readonly Station[];
  loadingMore: boolean;
  onEndReached: () => void;
  floatRoom: number;
}

interface StationListProps extends BoardListProps, StationWays {
  onHold: (station: Station) => void;
}

/** The stations of a category, in the service's order. */
export function StationList({
  head,
  stations,
  loadingMore,
  onEndReached,
  floatRoom,
  onHold,
  ...ways
}: StationListProps) {
  const t = useTexts();
  const { playStation, openListings } = ways;
  const now = useNowLineClock();
  const drawRow = useCallback(
    ({ item }: { item: Station }) => (
      <BoardRow station={item} moment={now} playStation={playStation} openListings={openListings} onHold={onHold} />
    ),
    [now, playStation, openListings, onHold],
  );
  return (
    <FlatList
      data={stations}
      keyExtractor={stationKey}
      renderItem={drawRow}
      ItemSeparatorComponent={RowRule}
      keyboardShouldPersistTaps="handled"
      onEndReached={onEndReached}
      onEndReachedThreshold={0.5}
      windowSize={LIST_WINDOW}
      ListHeaderComponent={head}
      ListEmptyComponent={<EmptyLine text={t(COPY.empty)} />}
      ListFooterComponent={<ListFoot busy={loadingMore} room={floatRoom} />}
    />
  );
}

function makeStyles({ spacing }: Palette) {
  return StyleSheet.create({
    row: { flexDirection: 'row', alignItems: 'center', paddingRight: spacing(2) },
    listings: { paddingHorizontal: spacing(2), paddingVertical: spacing(3) },
  });
}

const BoardRow = memo(function BoardRow({
  station,
  moment,
  playStation,
  openListings,
  onHold,
}: StationWays & { station: Station; moment: number; onHold: (station: Station) => void }) {
  const t = useTexts();
  const { colors } = usePalette();
  const styles = usePaletteStyles(makeStyles);
  const { noListings } = useStationWords();
  const { clock } = useClockText();
  const name = useShownName()(station);
  const { id, logo, pinned, airings, onNow } = station;
  const { now, next } = nowAndNext(airings, moment);
  return (
    <View style={styles.row}>
      <StationRow
        stationId={id}
        logo={logo}
        name={name}
        now={onNowLine(now ?? onNow, noListings, clock)}
        next={next?.title}
        onPress={() => playStation(stationShowing(station, airings))}
        onLongPress={() => onHold(station)}
      />
      <Focusable
        style={styles.listings}
        accessibilityRole="button"
        accessibilityLabel={t(COPY.listingsFor, { name })}
        onPress={() => openListings(station)}
      >
        <Icon name="clock" size={20} color={colors.textSecondary} />
      </Focusable>
      <PinStar id={id} pinned={pinned} />
    </View>
  );
});

import { memo, useCallback } from 'react';
import { StyleSheet, View } from 'react-native';
import { onNowLine } from '@/features/stations/airing-texts';
import { nowAndNext } from '@/features/stations/airings';
import { useNowLineClock } from '@/features/stations/clocks';
import type { Station } from '@/features/stations/records.types';
import { stationShowing } from '@/features/stations/showings';
import { useShownName } from '@/features/stations/shown-name';
import { useStationWords } from '@/features/stations/words';
import { useTexts } from '@/foundation';
import { Focusable, Icon, type Palette, usePalette, usePaletteStyles } from '@/kit';
import type { StationShowing } from '@/player/engine/showing.types';
import { useClockText } from '@/state';
import { COPY } from './copy';
import { type ListPaging, PagedList } from './paged-list';
import { PinStar } from './pin-star';
import { StationRow } from './station-row';

const stationKey = ({ id }: Station) => id;

export interface StationWays {
  playStation: (showing: StationShowing) => void;
  openListings: (station: Station) => void;
}

export interface BoardListProps extends ListPaging {
  stations: readonly Station[];
}

interface StationListProps extends BoardListProps, StationWays {
  onHold: (station: Station) => void;
}

/** The stations of a category, in the service's order. */
export function StationList({ stations, onHold, playStation, openListings, ...paging }: StationListProps) {
  const now = useNowLineClock();
  const drawRow = useCallback(
    ({ item }: { item: Station }) => (
      <BoardRow station={item} moment={now} playStation={playStation} openListings={openListings} onHold={onHold} />
    ),
    [now, playStation, openListings, onHold],
  );
  return <PagedList {...paging} data={stations} keyOf={stationKey} drawRow={drawRow} empty={COPY.empty} />;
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

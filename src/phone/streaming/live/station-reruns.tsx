import { type ReactNode, useCallback, useState } from 'react';
import { FlatList } from 'react-native';
import { airingRangeText, airingTimes } from '@/features/stations/airing-texts';
import { useNowLineClock } from '@/features/stations/clocks';
import type { Rerun, RerunDay, RerunStation } from '@/features/stations/records.types';
import { type RerunOrder, rerunDayLabel } from '@/features/stations/reruns/days';
import { useStationReruns } from '@/features/stations/reruns/state';
import { openDay } from '@/features/stations/reruns/station-days';
import { rerunShowing } from '@/features/stations/showings';
import { useStationWords } from '@/features/stations/words';
import { useTexts } from '@/foundation';
import { FaultNotice, Spinner } from '@/kit';
import { EmptyLine } from '@/phone/kit/empty-line';
import { LayerFrame } from '@/phone/kit/layer-frame';
import { LayerHeader } from '@/phone/kit/layer-header';
import { ListFoot } from '@/phone/kit/list-foot';
import { PickSheet } from '@/phone/kit/pick-sheet';
import type { RerunShowing } from '@/player/engine/showing.types';
import { useClockText } from '@/state';
import { COPY } from './copy';
import { dayOptions, flipOrder, MORE_DAYS, orderAsSort } from './lists';
import { RerunRow } from './rerun-row';
import { RowRule } from './row-rule';
import { SortBar, type SortWords } from './sort-bar';

const ORDER_WORDS: SortWords = {
  asc: COPY.oldest,
  desc: COPY.newest,
  toAsc: COPY.sortOldest,
  toDesc: COPY.sortNewest,
};

const rerunKey = ({ id }: Rerun) => String(id);

interface StationRerunsProps {
  stationId: string;
  name: string;
  logo: string | null;
  onBack: () => void;
  onPlay: (showing: RerunShowing) => void;
}

/** The past programmes of a station, one day at a time. */
export default function StationReruns({ stationId, name, logo, onBack, onPlay }: StationRerunsProps) {
  const t = useTexts();
  const [order, setOrder] = useState<RerunOrder>('newest');
  const [picked, pick] = useState<string | null>(null);
  const { query, days, isLooking, hasEarlier, loadEarlier } = useStationReruns(stationId, order);
  const open = openDay(days, picked);
  let body: ReactNode;
  if (open) {
    const earlier = hasEarlier ? { busy: query.isFetchingNextPage, load: () => loadEarlier(true) } : null;
    body = (
      <>
        <DayBar
          days={days}
          open={open.day}
          earlier={earlier}
          order={order}
          onPick={pick}
          onFlip={() => setOrder(flipOrder)}
        />
        <DayList key={open.day} day={open} station={{ id: stationId, name, logo }} onPlay={onPlay} />
      </>
    );
  } else if (isLooking) body = <Spinner />;
  else if (query.isError) {
    body = (
      <FaultNotice message={t(COPY.rerunsFault)} retryLabel={t(COPY.retry)} onRetry={() => void query.refetch()} />
    );
  } else body = <EmptyLine text={t(COPY.stationNoReruns)} />;
  return (
    <LayerFrame>
      <LayerHeader title={name} logo={logo} onBack={onBack} />
      {body}
    </LayerFrame>
  );
}

interface DayBarProps {
  days: readonly RerunDay[];
  open: string;
  earlier: { busy: boolean; load: () => void } | null;
  order: RerunOrder;
  onPick: (day: string) => void;
  onFlip: () => void;
}

function DayBar({ days, open, earlier, order, onPick, onFlip }: DayBarProps) {
  const t = useTexts();
  const words = useStationWords();
  const now = useNowLineClock();
  const [picking, setPicking] = useState(false);
  const labelOf = (day: string) => rerunDayLabel(day, now, words, words.locale);
  const choose = (key: string) => {
    if (key === MORE_DAYS) return earlier?.load();
    onPick(key);
    setPicking(false);
  };
  return (
    <>
      <SortBar
        label={labelOf(open)}
        sort={orderAsSort(order)}
        words={ORDER_WORDS}
        onPick={() => setPicking(true)}
        onFlip={onFlip}
      />
      <PickSheet
        visible={picking}
        title={t(COPY.pickDay)}
        options={dayOptions(days, labelOf, earlier && { label: t(COPY.earlierDays), busy: earlier.busy })}
        selectedKey={open}
        onSelect={choose}
        onClose={() => setPicking(false)}
      />
    </>
  );
}

interface DayListProps {
  day: RerunDay;
  station: RerunStation;
  onPlay: (showing: RerunShowing) => void;
}

function DayList({ day, station, onPlay }: DayListProps) {
  const { noListings } = useStationWords();
  const { clock } = useClockText();
  const { name, logo } = station;
  const drawRow = useCallback(
    ({ item }: { item: Rerun }) => (
      <RerunRow
        title={item.title.trim() || noListings}
        about={item.about}
        still={item.still ?? logo}
        range={airingRangeText(airingTimes(item, clock))}
        onPress={() => onPlay(rerunShowing(item, { name }, noListings))}
      />
    ),
    [name, logo, noListings, clock, onPlay],
  );
  return (
    <FlatList
      data={day.reruns}
      keyExtractor={rerunKey}
      renderItem={drawRow}
      ItemSeparatorComponent={RowRule}
      ListFooterComponent={ListFoot}
    />
  );
}

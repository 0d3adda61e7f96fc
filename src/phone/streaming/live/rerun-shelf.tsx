import { useCallback, useMemo, useState } from 'react';
import { StyleSheet, View } from 'react-native';
import type { Sort } from '@/features/stations/queries';
import type { RerunStation } from '@/features/stations/records.types';
import { PHONE_RERUN_STATION_PAGE } from '@/features/stations/reruns/queries';
import { useRerunCategories, useRerunStations } from '@/features/stations/reruns/state';
import { useShownName } from '@/features/stations/shown-name';
import { distinctById, useTexts } from '@/foundation';
import { FaultNotice, Spinner } from '@/kit';
import { EmptyLine } from '@/phone/kit/empty-line';
import { CategorySheet, useLandedCategory } from './category-sheet';
import { COPY } from './copy';
import { flipSort } from './lists';
import { PagedList } from './paged-list';
import { SortBar } from './sort-bar';
import { StationRow } from './station-row';

const stationKey = ({ id }: RerunStation) => id;

interface RerunShelfProps {
  openStation: (station: RerunStation) => void;
}

/** The stations whose past programmes can be watched, by category. */
export default function RerunShelf({ openStation }: RerunShelfProps) {
  const t = useTexts();
  const [sort, setSort] = useState<Sort>('asc');
  const { query, main } = useRerunCategories(sort);
  const pick = useLandedCategory(main);
  const { active } = pick;
  return (
    <View style={styles.fill}>
      {query.isPending ? (
        <Spinner />
      ) : query.isError && !query.data ? (
        <FaultNotice message={t(COPY.rerunsFault)} retryLabel={t(COPY.retry)} onRetry={() => void query.refetch()} />
      ) : active ? (
        <>
          <SortBar
            label={active.name}
            sort={sort}
            onPick={() => pick.setOpened(true)}
            onFlip={() => setSort(flipSort)}
          />
          <Stations key={`${active.id}/${sort}`} categoryId={active.id} sort={sort} openStation={openStation} />
        </>
      ) : (
        <EmptyLine text={t(COPY.noReruns)} />
      )}
      <CategorySheet categories={main} pick={pick} />
    </View>
  );
}

function Stations({ categoryId, sort, openStation }: RerunShelfProps & { categoryId: number; sort: Sort }) {
  const t = useTexts();
  const nameOf = useShownName();
  const { query, stations, fetchMore } = useRerunStations(categoryId, sort, PHONE_RERUN_STATION_PAGE);
  const listed = useMemo(() => distinctById(stations), [stations]);
  const about = t(COPY.viewReruns);
  const drawRow = useCallback(
    ({ item }: { item: RerunStation }) => (
      <StationRow logo={item.logo} name={nameOf(item)} now={about} onPress={() => openStation(item)} />
    ),
    [about, nameOf, openStation],
  );
  if (query.isPending) return <Spinner />;
  if (query.isError && !query.data) {
    return (
      <FaultNotice message={t(COPY.categoryFault)} retryLabel={t(COPY.retry)} onRetry={() => void query.refetch()} />
    );
  }
  return (
    <PagedList
      data={listed}
      keyOf={stationKey}
      drawRow={drawRow}
      empty={COPY.rerunsCategoryEmpty}
      loadingMore={query.isFetchingNextPage}
      onEndReached={fetchMore}
    />
  );
}

const styles = StyleSheet.create({ fill: { flex: 1 } });

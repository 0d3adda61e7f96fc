import { useCallback } from 'react';
import { FlatList, type ListRenderItemInfo } from 'react-native';
import type { Rerun, RerunDay } from '@/features/stations/records.types';
import { rerunRowKey } from '@/features/stations/screens/focus-keys';
import { useStationWords } from '@/features/stations/words';
import { usePalette } from '@/kit';
import { useClockText } from '@/state';
import { ProgrammeRow, type ProgrammeRowProps } from './programme-row';

/** As many as a screen shows, and a few more. */
const FIRST_ROWS = 8;

interface ProgrammeListProps extends Pick<ProgrammeRowProps, 'fallbackImage' | 'onFocusRow' | 'onPlay'> {
  day: RerunDay;
  preferredKey: string | undefined;
}

/** The programmes of the open day. */
export function ProgrammeList({ day: { day, reruns }, preferredKey, ...row }: ProgrammeListProps) {
  const { fallbackImage, onFocusRow, onPlay } = row;
  const { spacing } = usePalette();
  const { noListings } = useStationWords();
  const { clock } = useClockText();
  const drawRow = useCallback(
    ({ item }: ListRenderItemInfo<Rerun>) => {
      const key = rerunRowKey(day, item.id);
      return (
        <ProgrammeRow
          rerun={item}
          rowKey={key}
          prefersFocus={key === preferredKey}
          fallbackTitle={noListings}
          fallbackImage={fallbackImage}
          clock={clock}
          onFocusRow={onFocusRow}
          onPlay={onPlay}
        />
      );
    },
    [day, preferredKey, noListings, fallbackImage, clock, onFocusRow, onPlay],
  );
  return (
    <FlatList
      data={reruns}
      keyExtractor={keyOf}
      renderItem={drawRow}
      initialNumToRender={FIRST_ROWS}
      windowSize={3}
      showsVerticalScrollIndicator={false}
      contentContainerStyle={{ paddingBottom: spacing(8) }}
    />
  );
}

const keyOf = ({ id }: Rerun) => `${id}`;

import type { ReactElement } from 'react';
import { FlatList } from 'react-native';
import { useTexts } from '@/foundation';
import { EmptyLine } from '@/phone/kit/empty-line';
import { ListFoot } from '@/phone/kit/list-foot';
import { LIST_WINDOW } from '@/phone/kit/list-window';
import { RowRule } from './row-rule';

export interface ListPaging {
  /** Scrolls with the rows. */
  head?: ReactElement | null;
  loadingMore: boolean;
  onEndReached: () => void;
  /** For a pill that floats over the list. */
  floatRoom?: number;
}

interface PagedListProps<Item> extends ListPaging {
  data: readonly Item[];
  keyOf: (item: Item) => string;
  drawRow: (entry: { item: Item }) => ReactElement;
  /** A text key. */
  empty: string;
}

/** Rows under one another; more of them come when the end is near. */
export function PagedList<Item>({
  data,
  keyOf,
  drawRow,
  empty,
  head,
  loadingMore,
  onEndReached,
  floatRoom,
}: PagedListProps<Item>) {
  const t = useTexts();
  return (
    <FlatList
      data={data}
      keyExtractor={keyOf}
      renderItem={drawRow}
      ItemSeparatorComponent={RowRule}
      keyboardShouldPersistTaps="handled"
      onEndReached={onEndReached}
      onEndReachedThreshold={0.5}
      windowSize={LIST_WINDOW}
      ListHeaderComponent={head}
      ListEmptyComponent={<EmptyLine text={t(empty)} />}
      ListFooterComponent={<ListFoot busy={loadingMore} room={floatRoom} />}
    />
  );
}

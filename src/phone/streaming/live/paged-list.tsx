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
  /** The places in `data` of headings. Each stays at the top of the list until the next one takes its place. */
  headings?: readonly number[];
  /** A text key. */
  empty: string;
}

/** Rows under one another; more of them come when the end is near. */
export function PagedList<Item>({
  data,
  keyOf,
  drawRow,
  headings,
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
      // The list counts its head too.
      stickyHeaderIndices={headings?.map((place) => (head ? place + 1 : place))}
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

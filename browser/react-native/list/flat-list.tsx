import { type ReactElement, type Ref, useMemo } from 'react';
import type { FlatListProps, ListRenderItemInfo, ViewToken } from 'react-native';
import { StyleSheet } from 'react-native-web';
import { View } from '../view';
import { VirtualizedList } from './virtualized-list';

type Props<Item> = FlatListProps<Item> & { ref?: Ref<VirtualizedList<Item>> };

/** A list over an array, in one column or several. */
export function FlatList<Item>(props: Props<Item>): ReactElement {
  const { numColumns = 1 } = props;
  return numColumns > 1 ? <ColumnList {...props} numColumns={numColumns} /> : <VirtualizedList {...props} />;
}

interface Row<Item> {
  start: number;
  items: Item[];
}

/** Each cell is a row; scrolling to an index means a row, reports of what is in view name the items. */
function ColumnList<Item>({
  ref,
  data,
  numColumns,
  renderItem,
  keyExtractor,
  columnWrapperStyle,
  extraData,
  onViewableItemsChanged,
  ...rest
}: Props<Item> & { numColumns: number }): ReactElement {
  const rows = useMemo(() => {
    const made: Row<Item>[] = [];
    const items = Array.from(data ?? []);
    for (let start = 0; start < items.length; start += numColumns) {
      made.push({ start, items: items.slice(start, start + numColumns) });
    }
    return made;
  }, [data, numColumns]);
  const keyOf = useMemo(
    () => (item: Item, index: number) => keyExtractor?.(item, index) ?? String((item as { key?: string }).key ?? index),
    [keyExtractor],
  );
  // biome-ignore lint/correctness/useExhaustiveDependencies: a new extraData asks for rows drawn anew
  const drawRow = useMemo(
    () =>
      ({ item: { start, items }, separators }: ListRenderItemInfo<Row<Item>>) => (
        <View style={[styles.row, columnWrapperStyle]}>
          {items.map((item, place) => (
            <View key={keyOf(item, start + place)}>{renderItem?.({ item, index: start + place, separators })}</View>
          ))}
        </View>
      ),
    [renderItem, keyOf, columnWrapperStyle, extraData],
  );
  const itemsOf = (tokens: ViewToken<Row<Item>>[]) =>
    tokens.flatMap(({ item: { start, items }, isViewable }) =>
      items.map((item, place) => ({ item, key: keyOf(item, start + place), index: start + place, isViewable })),
    );
  return (
    <VirtualizedList<Row<Item>>
      {...(rest as object)}
      ref={ref as Ref<VirtualizedList<Row<Item>>>}
      data={rows}
      renderItem={drawRow}
      keyExtractor={({ start, items }) => keyOf(items[0] as Item, start)}
      onViewableItemsChanged={
        onViewableItemsChanged &&
        (({ viewableItems, changed }) =>
          onViewableItemsChanged({ viewableItems: itemsOf(viewableItems), changed: itemsOf(changed) }))
      }
    />
  );
}

const styles = StyleSheet.create({ row: { flexDirection: 'row' } });

import { type ReactElement, type Ref, useImperativeHandle, useMemo, useRef } from 'react';
import type { ListRenderItemInfo, SectionListData, SectionListProps, SectionListScrollParams } from 'react-native';
import { drawn, type Slot } from './slot';
import { VirtualizedList } from './virtualized-list';

type Section<Item> = SectionListData<Item>;

interface Line<Item> {
  key: string;
  kind: 'header' | 'item' | 'footer';
  section: Section<Item>;
  item?: Item;
  index: number;
}

interface SectionListHandle {
  scrollToLocation(params: SectionListScrollParams): void;
}

function linesOf<Item>(
  sections: readonly Section<Item>[],
  keyExtractor: SectionListProps<Item>['keyExtractor'],
): Line<Item>[] {
  return sections.flatMap((section, place) => {
    const name = section.key ?? String(place);
    const keyOf = section.keyExtractor ?? keyExtractor;
    const ownKey = (item: Item, index: number) => keyOf?.(item, index) ?? (item as { key?: string }).key ?? index;
    return [
      { key: `${name}:header`, kind: 'header' as const, section, index: -1 },
      ...section.data.map((item, index) => ({
        key: `${name}:${ownKey(item, index)}`,
        kind: 'item' as const,
        section,
        item,
        index,
      })),
      { key: `${name}:footer`, kind: 'footer' as const, section, index: section.data.length },
    ];
  });
}

/** Sections one below the other, as one list of headers, items and footers. */
export function SectionList<Item>({
  ref,
  sections,
  keyExtractor,
  renderItem,
  renderSectionHeader,
  renderSectionFooter,
  ItemSeparatorComponent,
  SectionSeparatorComponent,
  extraData,
  ...rest
}: SectionListProps<Item> & { ref?: Ref<SectionListHandle> }): ReactElement {
  const list = useRef<VirtualizedList<Line<Item>>>(null);
  const lines = useMemo(() => linesOf(sections, keyExtractor), [sections, keyExtractor]);
  useImperativeHandle(ref, () => ({
    scrollToLocation: ({ sectionIndex, itemIndex, ...aim }) => {
      const before = sections.slice(0, sectionIndex).reduce((sum, { data }) => sum + data.length + 2, 0);
      list.current?.scrollToIndex({ ...aim, index: before + itemIndex });
    },
  }));
  // biome-ignore lint/correctness/useExhaustiveDependencies: a new extraData asks for lines drawn anew
  const drawLine = useMemo(
    () =>
      ({ item: line, separators }: ListRenderItemInfo<Line<Item>>) => {
        const { section, kind, index } = line;
        if (kind === 'footer') return renderSectionFooter?.({ section }) ?? null;
        const between = drawn(SectionSeparatorComponent as Slot, { section });
        if (kind === 'header') {
          return (
            <>
              {renderSectionHeader?.({ section })}
              {between}
            </>
          );
        }
        const item = line.item as Item;
        const last = index === section.data.length - 1;
        const separator = (section.ItemSeparatorComponent ?? ItemSeparatorComponent) as Slot;
        return (
          <>
            {(section.renderItem ?? renderItem)?.({ item, index, section, separators })}
            {last ? between : drawn(separator, { section, leadingItem: item })}
          </>
        );
      },
    [
      renderItem,
      renderSectionHeader,
      renderSectionFooter,
      ItemSeparatorComponent,
      SectionSeparatorComponent,
      extraData,
    ],
  );
  return (
    <VirtualizedList<Line<Item>>
      {...(rest as object)}
      ref={list}
      data={lines}
      renderItem={drawLine}
      keyExtractor={keyOfLine}
    />
  );
}

const keyOfLine = ({ key }: { key: string }) => key;

import { type ComponentType, type CSSProperties, memo, type ReactElement } from 'react';
import type { CellRendererProps, ListRenderItem } from 'react-native';
import { drawn, type Slot } from './slot';

const BOX = { display: 'flex', position: 'relative', flexShrink: 0, boxSizing: 'border-box' } as const;
const ACROSS: CSSProperties = { ...BOX, flexDirection: 'row' };
const DOWN: CSSProperties = { ...BOX, flexDirection: 'column' };

const SEPARATORS = { highlight: () => {}, unhighlight: () => {}, updateProps: () => {} };

interface CellProps<Item> {
  item: Item;
  index: number;
  cellKey: string;
  horizontal: boolean;
  renderItem: ListRenderItem<Item>;
  /** Not read: a new value redraws the cell. */
  extraData: unknown;
  Renderer: ComponentType<CellRendererProps<Item>> | null | undefined;
  Separator: Slot;
}

function CellView<Item>({
  item,
  index,
  cellKey,
  horizontal,
  renderItem,
  Renderer,
  Separator,
}: CellProps<Item>): ReactElement {
  const style = horizontal ? ACROSS : DOWN;
  const content = (
    <>
      {renderItem({ item, index, separators: SEPARATORS })}
      {drawn(Separator, { leadingItem: item, highlighted: false })}
    </>
  );
  if (!Renderer) return <div style={style}>{content}</div>;
  return (
    <Renderer cellKey={cellKey} index={index} item={item} style={style as CellRendererProps<Item>['style']}>
      {content}
    </Renderer>
  );
}

/** One item in its box. It redraws only when something of its own changes, never because the list did. */
export const Cell = memo(
  CellView,
  (before, after) =>
    before.item === after.item &&
    before.index === after.index &&
    before.renderItem === after.renderItem &&
    before.extraData === after.extraData &&
    before.horizontal === after.horizontal &&
    before.Renderer === after.Renderer &&
    before.Separator === after.Separator,
) as typeof CellView;

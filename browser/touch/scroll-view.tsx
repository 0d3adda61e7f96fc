import { type ComponentType, type ReactNode, type Ref, useEffect, useImperativeHandle, useRef } from 'react';
import type { ScrollView as NativeScrollView, ScrollViewProps } from 'react-native';
import {
  FlatList as PlainFlatList,
  ScrollView as PlainScrollView,
  SectionList as PlainSectionList,
  VirtualizedList as PlainVirtualizedList,
} from 'react-native-web';

type Props = ScrollViewProps & { children?: ReactNode; ref?: Ref<NativeScrollView> };
type Handlers = Pick<
  ScrollViewProps,
  'onScrollBeginDrag' | 'onScrollEndDrag' | 'onMomentumScrollBegin' | 'onMomentumScrollEnd'
>;

function eventOf(box: HTMLElement): never {
  return {
    nativeEvent: {
      contentOffset: { x: box.scrollLeft, y: box.scrollTop },
      contentSize: { width: box.scrollWidth, height: box.scrollHeight },
      layoutMeasurement: { width: box.clientWidth, height: box.clientHeight },
    },
  } as never;
}

/** What the ready-made view leaves out. A scroll that the application made is no drag, and its end isn't told. */
function followDrags(box: HTMLElement, handlers: { current: Handlers }): () => void {
  const stop = new AbortController();
  let touching = false;
  let dragged = false;
  const listen = (names: string[], call: (event: Event) => void) => {
    for (const name of names) box.addEventListener(name, call, { passive: true, signal: stop.signal });
  };
  const begin = () => {
    if (dragged) return;
    dragged = true;
    handlers.current.onScrollBeginDrag?.(eventOf(box));
  };
  listen(['touchstart'], () => {
    touching = true;
  });
  listen(['scroll'], (event) => {
    if (touching && event.target === box) begin();
  });
  listen(['wheel'], begin);
  listen(['touchend', 'touchcancel'], () => {
    if (touching && dragged) {
      handlers.current.onScrollEndDrag?.(eventOf(box));
      handlers.current.onMomentumScrollBegin?.(eventOf(box));
    }
    touching = false;
  });
  listen(['scrollend'], (event) => {
    if (!dragged || touching || event.target !== box) return;
    dragged = false;
    handlers.current.onMomentumScrollEnd?.(eventOf(box));
  });
  return () => stop.abort();
}

export function ScrollView({
  ref,
  onScrollBeginDrag,
  onScrollEndDrag,
  onMomentumScrollBegin,
  onMomentumScrollEnd,
  ...props
}: Props) {
  const view = useRef<NativeScrollView>(null);
  const handlers = useRef<Handlers>({});
  handlers.current = { onScrollBeginDrag, onScrollEndDrag, onMomentumScrollBegin, onMomentumScrollEnd };
  const follows = Object.values(handlers.current).some(Boolean);
  useImperativeHandle(ref, () => view.current as NativeScrollView, []);
  useEffect(() => {
    const box = view.current?.getScrollableNode() as HTMLElement | undefined;
    return follows && box ? followDrags(box, handlers) : undefined;
  }, [follows]);
  return <PlainScrollView {...props} ref={view} />;
}

const drawScroller = (props: ScrollViewProps) => <ScrollView {...props} />;

/** The ready-made lists, moved by our own view. */
const moved = (List: ComponentType<object>) =>
  function MovedList(props: object) {
    return <List {...{ renderScrollComponent: drawScroller }} {...props} />;
  };

export const FlatList = moved(PlainFlatList);
export const SectionList = moved(PlainSectionList);
export const VirtualizedList = moved(PlainVirtualizedList);

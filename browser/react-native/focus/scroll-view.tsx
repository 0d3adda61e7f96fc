import { type ReactNode, type Ref, useImperativeHandle, useMemo, useRef } from 'react';
import type { ScrollView as NativeScrollView, ScrollViewProps } from 'react-native';
import { ScrollView as PlainScrollView, StyleSheet } from 'react-native-web';
import { InsideScroller } from './react';
import type { Scroller } from './scrolling';

function viewScroller(horizontal: boolean, find: () => HTMLElement | null): Scroller {
  const offset = (box: HTMLElement) => (horizontal ? box.scrollLeft : box.scrollTop);
  return {
    horizontal,
    get box() {
      return find();
    },
    room(forward) {
      const box = find();
      if (!box) return 0;
      const most = horizontal ? box.scrollWidth - box.clientWidth : box.scrollHeight - box.clientHeight;
      return forward ? most - offset(box) : offset(box);
    },
    scrollBy(distance) {
      const box = find();
      if (!box) return 0;
      const before = offset(box);
      if (horizontal) box.scrollLeft = before + distance;
      else box.scrollTop = before + distance;
      return offset(box) - before;
    },
    drawMore: () => false,
  };
}

/** Moved as one picture: a page that scrolls up or down isn't painted anew. Rails are, and are short. */
const { layer } = StyleSheet.create({ layer: { willChange: 'transform' } });

/** A scroll view that follows the focus. A television shows no scroll bars. */
export function ScrollView({
  ref,
  children,
  ...props
}: ScrollViewProps & { children?: ReactNode; ref?: Ref<NativeScrollView> }) {
  const view = useRef<HTMLElement & NativeScrollView>(null);
  useImperativeHandle(ref, () => view.current as NativeScrollView, []);
  const horizontal = Boolean(props.horizontal);
  const scroller = useMemo(() => viewScroller(horizontal, () => view.current), [horizontal]);
  return (
    <PlainScrollView
      showsHorizontalScrollIndicator={false}
      showsVerticalScrollIndicator={false}
      {...props}
      style={horizontal ? props.style : [layer, props.style]}
      ref={view}
    >
      <InsideScroller scroller={scroller}>{children}</InsideScroller>
    </PlainScrollView>
  );
}

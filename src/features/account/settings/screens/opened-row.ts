import { useCallback, useMemo, useRef } from 'react';
import type { LayoutChangeEvent, NativeScrollEvent, NativeSyntheticEvent, ScrollView } from 'react-native';

const SCROLL_REPORT_MS = 16;

/** A row opens its choices after focus has brought it into view; this brings them into view as well. */
export function useOpenedRow() {
  const list = useRef<ScrollView>(null);
  const view = useRef({ top: 0, height: 0 }).current;
  const showWhole = useCallback(
    ({ nativeEvent: { layout } }: LayoutChangeEvent) => {
      const top = layout.y + layout.height - view.height;
      if (top > view.top) list.current?.scrollTo({ y: top, animated: true });
    },
    [view],
  );
  const scroll = useMemo(
    () => ({
      ref: list,
      scrollEventThrottle: SCROLL_REPORT_MS,
      onLayout: ({ nativeEvent }: LayoutChangeEvent) => {
        view.height = nativeEvent.layout.height;
      },
      onScroll: ({ nativeEvent }: NativeSyntheticEvent<NativeScrollEvent>) => {
        view.top = nativeEvent.contentOffset.y;
      },
    }),
    [view],
  );
  return { scroll, showWhole };
}

import { useEffect, useRef } from 'react';
import type { LayoutRectangle, ScrollView } from 'react-native';

/** The offset that brings a row to the middle of its list, or null while one of them is unmeasured. */
export function centeredScrollY(center: number | null, viewport: number): number | null {
  return center === null || viewport === 0 ? null : Math.max(0, center - viewport / 2);
}

/** Opens a list on its chosen row. What was measured is forgotten when the list closes. */
export function useSelectedScroll(active: boolean) {
  const scrollRef = useRef<ScrollView>(null);
  const measured = useRef<{ viewport: number; center: number | null }>({ viewport: 0, center: null });

  useEffect(() => {
    if (!active) measured.current = { viewport: 0, center: null };
  }, [active]);

  const settle = () => {
    const y = centeredScrollY(measured.current.center, measured.current.viewport);
    // The list has to take up its layout first.
    if (y !== null) requestAnimationFrame(() => scrollRef.current?.scrollTo({ y, animated: false }));
  };
  return {
    scrollRef,
    measureViewport: ({ height }: LayoutRectangle) => {
      measured.current.viewport = height;
      settle();
    },
    measureSelectedRow: ({ y, height }: LayoutRectangle) => {
      measured.current.center = y + height / 2;
      settle();
    },
  };
}

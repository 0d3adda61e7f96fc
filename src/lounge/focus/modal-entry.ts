import { type RefObject, useCallback, useEffect, useRef, useState } from 'react';
import type { LayoutChangeEvent, ScrollView } from 'react-native';
import { MODAL_ENTRY_LOCK_MAX_MS } from '@/kit/controls/focus-settled';
import { usePalette } from '@/kit/palette/palette';
import { entryScrollY, ringRoom } from './tile-rows';

export { MODAL_ENTRY_LOCK_MAX_MS };

export interface EntryScroll {
  scrollRef: RefObject<ScrollView | null>;
  onTargetLayout: (event: LayoutChangeEvent) => void;
}

export interface ModalEntryLock extends EntryScroll {
  /** Focus has reached the target row, or had its time. */
  released: boolean;
  release: () => void;
}

/** Scrolls a modal list once, each time it opens, so that its target row shows. */
export function useEntryScroll(open: boolean): EntryScroll {
  const { focus } = usePalette();
  const scrollRef = useRef<ScrollView | null>(null);
  const scrolled = useRef(false);
  useEffect(() => {
    if (!open) scrolled.current = false;
  }, [open]);
  const onTargetLayout = useCallback(
    (event: LayoutChangeEvent) => {
      if (scrolled.current) return;
      scrolled.current = true;
      scrollRef.current?.scrollTo({ y: entryScrollY(event.nativeEvent.layout.y, ringRoom(focus)), animated: false });
    },
    [focus],
  );
  return { scrollRef, onTargetLayout };
}

/** The same for a list whose target row is preferred only for a while: its release draws the list anew. */
export function useModalEntryLock(open: boolean): ModalEntryLock {
  const scroll = useEntryScroll(open);
  const [released, setReleased] = useState(false);
  useEffect(() => {
    if (!open) {
      setReleased(false);
      return undefined;
    }
    const timer = setTimeout(() => setReleased(true), MODAL_ENTRY_LOCK_MAX_MS);
    return () => clearTimeout(timer);
  }, [open]);
  const release = useCallback(() => setReleased(true), []);
  return { ...scroll, released, release };
}

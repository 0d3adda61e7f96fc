import { type RefObject, useCallback, useEffect, useRef, useState } from 'react';
import type { LayoutChangeEvent, ScrollView } from 'react-native';
import { MODAL_ENTRY_LOCK_MAX_MS } from '@/kit/controls/focus-settled';
import { usePalette } from '@/kit/palette/palette';
import { entryScrollY, ringRoom } from './tile-rows';

export { MODAL_ENTRY_LOCK_MAX_MS };

export interface ModalEntryLock {
  /** Focus has reached the target row, or had its time. */
  released: boolean;
  release: () => void;
  scrollRef: RefObject<ScrollView | null>;
  onTargetLayout: (event: LayoutChangeEvent) => void;
  /** The lock never makes rows unselectable. */
  locked: false;
  selectable: (isTarget: boolean) => true;
}

const selectable = (): true => true;

/** Opens a modal list on its target row: preferred focus for a while, and one scroll that shows it. */
export function useModalEntryLock(open: boolean, _hasTarget: boolean): ModalEntryLock {
  const { focus } = usePalette();
  const [released, setReleased] = useState(false);
  const scrollRef = useRef<ScrollView | null>(null);
  const scrolled = useRef(false);

  useEffect(() => {
    if (!open) {
      setReleased(false);
      scrolled.current = false;
      return undefined;
    }
    const timer = setTimeout(() => setReleased(true), MODAL_ENTRY_LOCK_MAX_MS);
    return () => clearTimeout(timer);
  }, [open]);

  const release = useCallback(() => setReleased(true), []);
  const onTargetLayout = useCallback(
    (event: LayoutChangeEvent) => {
      if (scrolled.current) return;
      scrolled.current = true;
      scrollRef.current?.scrollTo({ y: entryScrollY(event.nativeEvent.layout.y, ringRoom(focus)), animated: false });
    },
    [focus],
  );

  return { released, release, scrollRef, onTargetLayout, locked: false, selectable };
}

import { useCallback, useContext, useEffect, useMemo, useRef, useState } from 'react';
import { type FocusNode, nudgeLoungeFocus, useFocusSettled } from '@/kit';
import { LoungeSpotContext, useFindDismissal } from '@/lounge';

/** From a closed panel until focus is asked for: before that the system hands it out itself. */
export const FOCUS_PAUSE_MS = 400;

/** Where the remote goes by itself on the search page. Wherever the viewer moves it, it stays. */
export function useFindRemote() {
  /** The viewer has been on a result. */
  const [entered, setEntered] = useState(false);
  /** The remote has a place on the page: the field no longer asks for it. */
  const [placed, setPlaced] = useState(false);
  /** It is on the retry, and goes on to what that brings. */
  const [retried, setRetried] = useState(false);
  const { armFirst, onEditingChange, disarm } = useFindDismissal();
  const prefersField = useFocusSettled(!placed);
  const spots = useContext(LoungeSpotContext);

  const filterButton = useRef<FocusNode | null>(null);
  const returning = useRef<ReturnType<typeof setTimeout> | undefined>(undefined);
  useEffect(() => () => clearTimeout(returning.current), []);

  const enter = useCallback(() => {
    setEntered(true);
    setPlaced(true);
    setRetried(false);
    disarm();
  }, [disarm]);
  const acts = useMemo(
    () => ({
      panelOpened: () => setPlaced(true),
      panelClosed: () => {
        clearTimeout(returning.current);
        returning.current = setTimeout(() => nudgeLoungeFocus(filterButton.current), FOCUS_PAUSE_MS);
      },
      retried: () => setRetried(true),
      /** For the field and the filter button. */
      onTopRow: (focused: boolean) => {
        spots?.spot(focused ? 'tabs' : 'content');
        setRetried(false);
        if (focused) return;
        disarm();
        clearTimeout(returning.current);
      },
      onEditing: (editing: boolean, submitted: boolean) => {
        // A claim for the field would end the typing in it.
        setPlaced(true);
        onEditingChange(editing, submitted);
      },
    }),
    [spots, disarm, onEditingChange],
  );
  return {
    ...acts,
    filterButton,
    prefersField,
    armFirst: armFirst || retried,
    entry: useMemo(() => [entered, enter] as const, [entered, enter]),
  };
}

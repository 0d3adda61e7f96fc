import { createContext, useCallback, useContext, useEffect, useLayoutEffect, useRef, useState } from 'react';
import { useLatest } from '@/foundation/use-latest';
import { cardHoldsFocus } from '@/kit/cards/tile-focus';
import { FocusPrimingContext, FocusSettledContext } from '@/kit/controls/focus-settled';
import { CardMemoryState, type CardRails } from './card-memory-state';

/** Whether the kept section around this is shown. */
export const KeptShownContext = createContext(true);

interface CardMemory {
  remember: (key: string) => void;
  prefers: (key: string) => boolean;
}

/** Gives focus back to the card focused last, or to its heir, when the viewer returns to a page. */
export function useCardMemory(settled: boolean, rails: CardRails, fallback: string | null): CardMemory {
  const [memory] = useState(() => new CardMemoryState());
  const [armed, setArmed] = useState<string | null>(null);
  const latest = useLatest({ rails, fallback });

  const left = useRef(false);
  const remember = useCallback(
    (key: string) => {
      memory.focus(key);
      // Back on a card already: where the viewer goes from here is left alone.
      left.current = false;
      setArmed(null);
    },
    [memory],
  );

  // Focus that leaves a card by the viewer's own key stays away; only a page that was left gives it back.
  const settledAround = useContext(FocusSettledContext);
  const shown = useContext(KeptShownContext);
  const away = settledAround === false || !shown;
  const wasAway = useRef(false);
  if (away && !wasAway.current) left.current = true;
  wasAway.current = away;

  // Order matters: a card that vanished while the page was covered is replaced by its heir, not by the fallback.
  // And the heir claims focus before the next frame, when focus would go to any card.
  useLayoutEffect(() => {
    // Cards that come in place of the one that the remote is on take it over.
    const returns = left.current || memory.focused === null || cardHoldsFocus();
    memory.settle(settled && returns, latest.current.rails, latest.current.fallback);
    setArmed(memory.armed);
  }, [memory, settled, latest]);
  useLayoutEffect(() => {
    const wanted = left.current || memory.armed !== null || cardHoldsFocus();
    memory.reshape(rails, settled, latest.current.fallback, wanted);
    if (settled) left.current = false;
    setArmed(memory.armed);
  }, [memory, rails, settled, latest]);

  const prefers = useCallback((key: string) => armed === key, [armed]);
  return { remember, prefers };
}

/** True while the kept section has stayed shown since this was first drawn. */
export function useFreshSection(): boolean {
  const shown = useContext(KeptShownContext);
  const hidden = useRef(!shown);
  if (!shown) hidden.current = true;
  return shown && !hidden.current;
}

function useArmed(kept: boolean): [armed: boolean, arm: () => void] {
  const [armed, setArmed] = useState(false);
  const arm = useCallback(() => setArmed(true), []);
  useEffect(() => {
    if (!kept) setArmed(false);
  }, [kept]);
  return [armed && kept, arm];
}

/** Whether the viewer has been on the page's cards since the section was last shown. */
export function useShownEntry(): [armed: boolean, arm: () => void] {
  return useArmed(useContext(KeptShownContext));
}

/** The same since the section was last allowed to claim focus. */
export function useKeptEntry(): [armed: boolean, arm: () => void] {
  return useArmed(useContext(FocusPrimingContext));
}

import { type RefObject, useCallback, useEffect, useRef, useState } from 'react';
import { useDevLogLoungeOpen } from '@/features/diagnostics/developer-view';
import { nudgeLoungeFocus, useApproveOpen } from '@/kit';
import { loungeLayerUp } from '@/lounge';
import type { BackChain } from './back-plan';
import type { FocusPlaces } from './focus-places';
import { dialogReturn, FocusRescue, NO_DIALOG, primesContent, RESCUE_TRIES_MS, watchDialog } from './focus-rescue';

/** Brings focus back into the content when a page has closed. `away` tells that the player has the screen. */
export function usePageReturn(places: FocusPlaces, away: RefObject<boolean>) {
  const [rescue] = useState(() => new FocusRescue());
  const tries = useRef<ReturnType<typeof setTimeout>[]>([]);
  const closing = useRef(false);

  const arm = useCallback(() => {
    rescue.arm('guarded', Date.now());
    for (const timer of tries.current) clearTimeout(timer);
    tries.current = RESCUE_TRIES_MS.map((ms) =>
      setTimeout(() => {
        if (!away.current) rescue.take(places.toContent.current, places.spot, Date.now())?.();
      }, ms),
    );
  }, [rescue, places, away]);
  useEffect(
    () => () => {
      for (const timer of tries.current) clearTimeout(timer);
    },
    [],
  );

  const closes = useCallback(() => {
    closing.current = true;
    arm();
  }, [arm]);
  /**
   * Belongs into an effect of the host, after those of what lies below: by then it offers the card that the viewer came
   * from. Left to the page's own memory, focus would first stand a quarter of a second elsewhere.
   */
  const closed = useCallback(() => {
    if (closing.current) places.toContent.current?.();
    closing.current = false;
  }, [places]);
  return { rescue, arm, closes, closed };
}

/** Sends focus back to where it was when a dialog opened. Answers whether the content may claim focus meanwhile. */
export function useDialogReturn(
  places: FocusPlaces,
  away: RefObject<boolean>,
  chain: BackChain,
  arm: () => void,
): { dialogOpen: boolean; primes: boolean } {
  const approving = useApproveOpen();
  const dialogOpen = useDevLogLoungeOpen() || approving;
  const [watch, setWatch] = useState(NO_DIALOG);
  const elsewhere = away.current || loungeLayerUp();
  const next = watchDialog(watch, dialogOpen, chain.spot(places.spot, Date.now()), elsewhere);
  if (next !== watch) setWatch(next);

  const last = useRef(watch);
  useEffect(() => {
    const place = dialogReturn(last.current, watch, away.current || loungeLayerUp());
    last.current = watch;
    if (place === 'rail') {
      if (places.toRail.current?.()) chain.pulled('rail', Date.now());
    } else if (place === 'tabs' && places.tabs) {
      nudgeLoungeFocus(places.tabs);
      chain.pulled('tabs', Date.now());
    } else if (place !== null) {
      // What had focus before the dialog has it again, wherever the system put it when the dialog went.
      places.toContent.current?.();
      arm();
    }
  }, [watch, places, away, chain, arm]);
  return { dialogOpen, primes: primesContent(watch) };
}

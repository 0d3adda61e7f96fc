import { type RefObject, useCallback, useEffect, useRef, useState } from 'react';
import type { FocusPlaces } from './focus-places';
import { FocusRescue, RESCUE_TRIES_MS } from './focus-rescue';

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
    places.comesBack();
    arm();
  }, [arm, places]);
  /**
   * Belongs into an effect of the host, after those of what lies below: by then it offers the card that the viewer came
   * from. Left to the page's own memory, focus would first stand a quarter of a second elsewhere. A card that stands in
   * for one that is gone has asked for focus already, and has it first.
   */
  const closed = useCallback(() => {
    if (closing.current) void Promise.resolve().then(() => places.toContent.current?.());
    closing.current = false;
  }, [places]);
  return { rescue, closes, closed };
}

import { useCallback, useMemo, useRef, useState } from 'react';
import { chaptersRoute, detailRoute, projectorRoute } from '@/features/reels/title-routes';
import type { LoungeRoute } from '@/features/routes.types';
// The file itself: the rest of the player loads when it is first opened.
import { useShowingPrefetch } from '@/player/engine/play-link';
import type { Showing } from '@/player/engine/showing.types';
import { type LoungeStack, popRoute, popRouteIf, pushLoungeRoute, routesFor, swapRouteIf } from './route-stack';

type Change = (stack: LoungeStack, viewer: number) => LoungeStack;

const plays = (showing: Showing) => (route: LoungeRoute) => route.name === 'projector' && route.showing === showing;

/** The pages above the sections, and the ways between them. `closes` is called when one closes. */
export function useLoungeRoutes(viewer: number, closes: () => void) {
  const [stack, setStack] = useState<LoungeStack>({ viewer, routes: [] });
  const latest = useRef({ stack, viewer });
  latest.current = { stack, viewer };
  const prefetch = useShowingPrefetch();

  /** Answers whether the step changed anything. */
  const change = useCallback((step: Change): boolean => {
    const before = latest.current.stack;
    const after = step(before, latest.current.viewer);
    // Another press can come before the next draw.
    latest.current = { ...latest.current, stack: after };
    setStack(after);
    return after !== before;
  }, []);

  const ways = useMemo(() => {
    const push = (route: LoungeRoute) => {
      if (route.name === 'projector') prefetch(route.showing);
      change((before, owner) => pushLoungeRoute(before, owner, route));
    };
    return {
      push,
      openDetail: (kind: 'reel' | 'saga', id: string) => push(detailRoute(kind, id)),
      moreChapters: (sagaId: string) => push(chaptersRoute(sagaId)),
      play: (showing: Showing) => push(projectorRoute(showing)),
      leave: () => {
        change(popRoute);
        closes();
      },
      closePlayer: (showing: Showing) => {
        // A player may close twice: at its end, and by a key at the same moment.
        if (change((before, owner) => popRouteIf(before, owner, plays(showing)))) closes();
      },
      swapShowing: (showing: Showing, next: Showing) => {
        prefetch(next);
        change((before, owner) => swapRouteIf(before, owner, plays(showing), projectorRoute(next)));
      },
      closeAll: () => change((_, owner) => ({ viewer: owner, routes: [] })),
      /** As of this moment, also between a press and the next draw. */
      now: () => routesFor(latest.current.stack, latest.current.viewer),
    };
  }, [change, closes, prefetch]);

  return { routes: routesFor(stack, viewer), ways };
}

export type LoungeWays = ReturnType<typeof useLoungeRoutes>['ways'];

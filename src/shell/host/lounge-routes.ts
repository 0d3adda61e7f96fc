import { useCallback, useMemo, useRef, useState } from 'react';
import { chaptersRoute, detailRoute, projectorRoute } from '@/features/reels';
import type { LoungeRoute } from '@/features/routes.types';
// The file itself: the rest of the player loads when it is first opened.
import { useShowingPrefetch } from '@/player/engine/play-link';
import type { Showing } from '@/player/engine/showing.types';
import { type LoungeStack, popRoute, popRouteIf, pushLoungeRoute, routesFor, swapRouteIf } from './route-stack';

type Change = (stack: LoungeStack, viewer: number) => LoungeStack;

const plays = (showing: Showing) => (route: LoungeRoute) => route.name === 'projector' && route.showing === showing;

/** The pages above the sections, and the ways between them. `closes` is called just before one closes. */
export function useLoungeRoutes(viewer: number, closes: () => void) {
  const [stack, setStack] = useState<LoungeStack>({ viewer, routes: [] });
  const latest = useRef({ stack, viewer });
  latest.current = { stack, viewer };
  const prefetch = useShowingPrefetch();

  const change = useCallback((step: Change) => {
    const after = step(latest.current.stack, latest.current.viewer);
    // Another press can come before the next draw.
    latest.current = { ...latest.current, stack: after };
    setStack(after);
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
        closes();
        change(popRoute);
      },
      closePlayer: (showing: Showing) => {
        closes();
        change((before, owner) => popRouteIf(before, owner, plays(showing)));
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

import { chaptersRoute } from '@/features/reels/title-routes';
import type { LoungeRoute } from '@/features/routes.types';
import { type BoundPage, bind } from '../late-page';
import type { LoungeHost } from './host.types';

/** A page above the sections. The player isn't one: it lies over everything. */
export type PageRoute = Exclude<LoungeRoute, { name: 'projector' }>;

export interface RouteGiven<Route> {
  route: Route;
  host: LoungeHost;
}

export interface RouteRow<Route> {
  /** What tells two routes of this name apart; without it they are the same page. */
  key?: (route: Route) => string | number;
  /** Its page is loaded soon after the start, before anybody asks for it. */
  soon?: true;
  page: BoundPage<RouteGiven<Route>, object>;
}

/** As in the table of sections, a row imports nothing that draws. */
export const ROUTES: { readonly [Name in PageRoute['name']]: RouteRow<Extract<PageRoute, { name: Name }>> } = {
  reel: {
    key: ({ id }) => id,
    soon: true,
    page: bind(
      () => import('@/features/reels/screens/reel-detail-page'),
      ({ route, host }) => ({ id: route.id, onPlay: host.play, onBack: host.leave }),
    ),
  },
  saga: {
    key: ({ id }) => id,
    soon: true,
    page: bind(
      () => import('@/features/reels/screens/saga-detail-page'),
      ({ route, host }) => ({
        id: route.id,
        onPlay: host.play,
        onMoreChapters: (sagaId) => host.push(chaptersRoute(sagaId)),
        onBack: host.leave,
      }),
    ),
  },
  chapters: {
    key: ({ sagaId }) => sagaId,
    soon: true,
    page: bind(
      () => import('@/features/reels/screens/chapters-page'),
      ({ route, host }) => ({ sagaId: route.sagaId, onPlay: host.play, onBack: host.leave }),
    ),
  },
  'reels-grid': {
    key: ({ kind, categoryId }) => `${kind}:${categoryId}`,
    page: bind(
      () => import('@/features/reels/screens/grid-page'),
      ({ route, host }) => ({ kind: route.kind, categoryId: route.categoryId, onOpen: host.openDetail }),
    ),
  },
  'station-reruns': {
    key: ({ station }) => station.id,
    page: bind(
      () => import('@/features/stations/reruns/screens/station-page'),
      ({ route, host }) => ({ station: route.station, onPlay: host.play }),
    ),
  },
  fixture: {
    key: ({ id }) => id,
    soon: true,
    page: bind(
      () => import('@/features/fixtures/screens/fixture-detail-page'),
      ({ route, host }) => ({ id: route.id, onPlay: host.play, onBack: host.leave }),
    ),
  },
  'sport-board': {
    key: ({ sportId }) => sportId,
    page: bind(
      () => import('@/features/fixtures/screens/sport-board-page'),
      ({ route, host }) => ({ sportId: route.sportId, sportName: route.sportName, onPlay: host.play }),
    ),
  },
  seats: {
    page: bind(
      () => import('@/features/account/seats/screens/seats-page'),
      () => ({}),
    ),
  },
  recruit: {
    page: bind(
      () => import('@/features/account/recruit/screens/recruit-page'),
      () => ({}),
    ),
  },
  multiview: {
    page: bind(
      () => import('@/features/multiview/screens/multiview-page'),
      ({ route, host }) => ({
        entry: route.entry,
        backGuard: host.multiviewGuard,
        onPlayer: host.playStation,
        onLeave: host.leave,
      }),
      'picture',
    ),
  },
};

/** The row of a route of any name. */
export function routeRow(route: PageRoute): RouteRow<PageRoute> {
  return ROUTES[route.name] as unknown as RouteRow<PageRoute>;
}

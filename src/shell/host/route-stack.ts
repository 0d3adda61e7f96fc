import type { LoungeRoute, RailKey } from '@/features/routes.types';
import type { Showing } from '@/player/engine/showing.types';

/** The routes above the sections, bottom first, and the viewer they belong to. */
export interface LoungeStack {
  viewer: number | null;
  routes: readonly LoungeRoute[];
}

type Viewer = LoungeStack['viewer'];
type RouteTest = (route: LoungeRoute) => boolean;
type ShowingKeyOf = (showing: Showing) => string;

const NO_ROUTES: readonly LoungeRoute[] = [];

/** Another viewer's stack reads as empty. */
export function routesFor(stack: LoungeStack, viewer: Viewer): readonly LoungeRoute[] {
  return stack.viewer === viewer ? stack.routes : NO_ROUTES;
}

export function pushRoute(stack: LoungeStack, viewer: Viewer, route: LoungeRoute): LoungeStack {
  return { viewer, routes: [...routesFor(stack, viewer), route] };
}

export function popRoute(stack: LoungeStack, viewer: Viewer): LoungeStack {
  return { viewer, routes: routesFor(stack, viewer).slice(0, -1) };
}

export function popRouteIf(stack: LoungeStack, viewer: Viewer, test: RouteTest): LoungeStack {
  const top = routesFor(stack, viewer).at(-1);
  return top && test(top) ? popRoute(stack, viewer) : stack;
}

export function swapRouteIf(stack: LoungeStack, viewer: Viewer, test: RouteTest, route: LoungeRoute): LoungeStack {
  const routes = routesFor(stack, viewer);
  const top = routes.at(-1);
  return top && test(top) ? { viewer, routes: [...routes.slice(0, -1), route] } : stack;
}

export function routeKey(route: LoungeRoute, showingKey: ShowingKeyOf): string {
  switch (route.name) {
    case 'reel':
    case 'saga':
    case 'fixture':
      return `${route.name}:${route.id}`;
    case 'chapters':
      return `chapters:${route.sagaId}`;
    case 'reels-grid':
      return `reels-grid:${route.kind}:${route.categoryId}`;
    case 'station-reruns':
      return `station-reruns:${route.station.id}`;
    case 'sport-board':
      return `sport-board:${route.sportId}`;
    case 'projector':
      return `projector:${showingKey(route.showing)}`;
    default:
      return route.name;
  }
}

/** A page keeps its state as long as it keeps its place and its route. */
export function loungeRouteKey(route: LoungeRoute, index: number, showingKey: ShowingKeyOf): string {
  return `${index}/${routeKey(route, showingKey)}`;
}

/** Any two player routes are the same. */
export function sameRoute(one: LoungeRoute, other: LoungeRoute): boolean {
  return routeKey(one, () => '') === routeKey(other, () => '');
}

/** Nothing is pushed over the player, and nothing twice in a row. */
export function pushLoungeRoute(stack: LoungeStack, viewer: Viewer, route: LoungeRoute): LoungeStack {
  const top = routesFor(stack, viewer).at(-1);
  if (top && (top.name === 'projector' || sameRoute(top, route))) return stack;
  return pushRoute(stack, viewer, route);
}

/** Multiview takes the player's place, and that of an older multiview under it. */
export function openMultiviewRoute(stack: LoungeStack, viewer: Viewer, route: LoungeRoute): LoungeStack {
  const routes = routesFor(stack, viewer);
  if (routes.at(-1)?.name !== 'projector') return pushLoungeRoute(stack, viewer, route);
  const replaced = routes.at(-2)?.name === 'multiview' ? 2 : 1;
  return { viewer, routes: [...routes.slice(0, -replaced), route] };
}

export function railShown(key: RailKey, developerView = false): boolean {
  return key !== 'devlogs' || developerView;
}

export function railOpensDevLogs(key: RailKey): boolean {
  return key === 'devlogs';
}

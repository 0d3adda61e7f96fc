import type { LoungeRoute } from '@/features/routes.types';
import type { Showing } from '@/player/engine/showing.types';
import { routeRow } from './routes';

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
  const part = route.name === 'projector' ? showingKey(route.showing) : routeRow(route).key?.(route);
  return part === undefined ? route.name : `${route.name}:${part}`;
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

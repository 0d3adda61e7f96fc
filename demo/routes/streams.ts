import type { Exchange, MemberExchange } from '../exchange.ts';
import type { RouteTable } from '../router.ts';
export const linkRoutes: RouteTable<MemberExchange> = {};
export const streamRoutes: RouteTable<Exchange> = {};

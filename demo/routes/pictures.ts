import type { Exchange } from '../exchange.ts';
import type { RouteTable } from '../router.ts';
export const pictureRoutes: RouteTable<Exchange> = {};

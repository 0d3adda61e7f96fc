import { DONE, type Exchange, type MemberExchange, Refusal, textIn } from '../exchange.ts';
import { SITE } from '../hosts.ts';
import type { RouteTable } from '../router.ts';
import { checkSeal } from '../seals.ts';
import { world } from '../world.ts';

const DIAL_CODES = [
  ['Brazil', 'BR', '+55'],
  ['France', 'FR', '+33'],
  ['Germany', 'DE', '+49'],
  ['Portugal', 'PT', '+351'],
  ['Spain', 'ES', '+34'],
  ['United Kingdom', 'GB', '+44'],
  ['United States', 'US', '+1'],
];

/** Devices, notices, invitations and the update check. */
export const servicesRoutes: RouteTable<MemberExchange> = {
  'GET devices/list': ({ account }) => ({
    data: account.seats.map(({ id, name, uuid, lastSeen }) => ({
      id,
      name,
      uuid,
      ip: '127.0.0.1',
      last_seen: new Date(lastSeen).toISOString(),
      city_name: 'Lisora',
      country_name: 'Demo',
    })),
  }),
  'DELETE devices/one/:id': ({ account, parts }) => {
    const left = account.seats.filter(({ id }) => String(id) !== parts.id);
    if (left.length === account.seats.length) throw new Refusal(404, 'No such device');
    account.seats = left;
    return DONE;
  },
  'GET devices/update': () => ({ data: { newest_version: null, is_forced: false, package_url: null } }),
  'GET notices/list': ({ account }) => ({ data: world.notices.filter(({ id }) => !account.noticesSeen.has(id)) }),
  'GET invitations/book': () => ({ data: DIAL_CODES.map(([name, code, dial_code]) => ({ name, code, dial_code })) }),
};

/** Calls with a seal in place of a bearer, on a host of their own. */
export const sealedRoutes: RouteTable<Exchange> = {
  'POST notices/seen/:id': (exchange) => {
    checkSeal(exchange);
    world.accounts.find(textIn(exchange.body, 'username'))?.noticesSeen.add(exchange.parts.id as string);
    return DONE;
  },
  'POST invitations/send': (exchange) => {
    checkSeal(exchange);
    return DONE;
  },
  'POST diagnostics/report': (exchange) => {
    checkSeal(exchange);
    world.reports.push(exchange.body);
    return { data: { report_id: String(world.reports.length) } };
  },
  'GET links/notice': (exchange) => {
    checkSeal(exchange);
    return { data: { url: `https://${SITE}/` } };
  },
};

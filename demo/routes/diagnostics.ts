import { Answer, DONE, type Exchange, type MemberExchange, Refusal } from '../exchange.ts';
import { HOSTS } from '../hosts.ts';
import type { RouteTable } from '../router.ts';
import { checkSeal } from '../seals.ts';
import { world } from '../world.ts';

const LARGE_PROBE = 8 * 1024 * 1024;
const FILE = { 'content-type': 'application/octet-stream' };

/** Servers by the last number of their address: what they serve, and how they behave. Without `mbps` they are fast. */
const SERVERS: readonly { ip: number; kinds: string; mbps?: number; fault?: 'fails' | 'silent' | 'small' }[] = [
  { ip: 10, kinds: 'on-demand on-air sport-tab' },
  { ip: 20, kinds: 'on-demand', mbps: 25 },
  { ip: 21, kinds: 'on-demand', mbps: 15 },
  { ip: 22, kinds: 'on-demand', fault: 'fails' },
  { ip: 30, kinds: 'on-air', mbps: 60 },
  { ip: 31, kinds: 'on-air', mbps: 5 },
  { ip: 32, kinds: 'on-air', fault: 'small' },
  { ip: 33, kinds: 'on-air', fault: 'silent' },
  { ip: 40, kinds: 'sport-tab', mbps: 40 },
  { ip: 41, kinds: 'sport-tab', mbps: 25 },
  { ip: 42, kinds: 'sport-tab', fault: 'fails' },
];

export const diagnosticsRoutes: RouteTable<MemberExchange> = {
  'GET diagnostics/servers': () => ({
    measured_at: world.measuredAt && new Date(world.measuredAt).toISOString(),
    servers: SERVERS.map(({ ip, kinds, fault }) => ({
      id: `server-${ip}`,
      ip: `192.0.2.${ip}`,
      kinds: kinds.split(' '),
      probe_urls: {
        empty: `https://${HOSTS.play}/probe/${ip}/empty`,
        ...(fault !== 'small' && { large: `https://${HOSTS.play}/probe/${ip}/large` }),
      },
    })),
  }),
  'POST diagnostics/measurements': () => DONE,
};

const FIRST_REPORT = 4701;

/** Problem reports, with a seal in place of a bearer. They can be read under `/~control/reports`. */
export const reportRoutes: RouteTable<Exchange> = {
  'POST api/diagnostics/report': (exchange) => {
    checkSeal(exchange);
    world.reports.push(exchange.body);
    return { data: { report_id: FIRST_REPORT + world.reports.length - 1 } };
  },
};

/** Files on the stream hosts that a line check fetches. */
export const probeRoutes: RouteTable<Exchange> = {
  'GET probe/:ip/:file': ({ parts }) => {
    const server = SERVERS.find(({ ip }) => String(ip) === parts.ip);
    if (!server) return null;
    if (server.fault === 'fails') throw new Refusal(500, 'This server is out of order');
    if (server.fault === 'silent') return new Promise(() => {});
    if (parts.file === 'empty') return new Answer(200, 'ok', FILE);
    return parts.file === 'large' ? new Answer(200, new Uint8Array(LARGE_PROBE), FILE, server.mbps) : null;
  },
};

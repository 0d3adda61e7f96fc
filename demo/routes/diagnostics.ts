import { Answer, DONE, type Exchange, type MemberExchange } from '../exchange.ts';
import { HOSTS } from '../hosts.ts';
import type { RouteTable } from '../router.ts';

const LARGE_PROBE = 8 * 1024 * 1024;

function streamServer(id: string, host: string, ip: string, kinds: string[]) {
  return { id, ip, kinds, probe_urls: { empty: `https://${host}/probe/empty`, large: `https://${host}/probe/large` } };
}

export const diagnosticsRoutes: RouteTable<MemberExchange> = {
  'GET diagnostics/servers': () => ({
    measured_at: null,
    servers: [
      streamServer('north', HOSTS.play, '192.0.2.10', ['on-demand', 'on-air', 'sport-tab']),
      streamServer('south', HOSTS.spare, '192.0.2.20', ['on-demand', 'sport-tab']),
    ],
  }),
  'POST diagnostics/measurements': () => DONE,
};

/** Files on the stream hosts that a line check fetches. */
export const probeRoutes: RouteTable<Exchange> = {
  'GET probe/empty': () => new Answer(200, 'ok', { 'content-type': 'application/octet-stream' }),
  'GET probe/large': () => new Answer(200, new Uint8Array(LARGE_PROBE), { 'content-type': 'application/octet-stream' }),
};

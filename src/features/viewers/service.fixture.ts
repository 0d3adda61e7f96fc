import { fakeReply } from '@/device/fake-device';
import { adoptLexicon, HostBook, WireAgent } from '@/foundation';
import { QueryClient, VisitLedger } from '@/state';
import { KEY, ROUTE } from './wire';

const named = (tokens: Record<string, string>) =>
  Object.fromEntries(Object.entries(tokens).map(([name, token]) => [token, name]));

/** A signed-in account over a service that keeps the settings of its viewers. */
export function viewersService(...numbers: number[]) {
  adoptLexicon({ endpoints: named(ROUTE), keys: named(KEY) });
  const session = new VisitLedger({ clientKind: 'app-android' });
  const signIn = (username: string) =>
    session.openPass(
      { hosts: { mainApi: 'api.test' }, username, sealKey: null },
      { bearer: `Bearer ${username}`, tickerToken: null, marque: null },
    );
  signIn('ann');
  const settings = new Map<number, object>();
  const writes: [number, Record<string, unknown>][] = [];
  const line = { fails: false };
  const agent = new WireAgent({
    hostBook: new HostBook('backend.site.test'),
    caller: () => session.callerCard(),
    line: {
      ship: async ({ method, url, body }) => {
        if (line.fails) return fakeReply(500);
        if (method === 'GET') {
          const rows = numbers.map((number) => ({
            number,
            name: `Viewer ${number}`,
            settings: settings.get(number) ?? {},
          }));
          return fakeReply(200, { data: rows });
        }
        const number = Number(url.replace(/.*\//, ''));
        const sent = typeof body === 'string' ? JSON.parse(body) : body;
        writes.push([number, sent]);
        settings.set(number, sent);
        return fakeReply(200, { data: null });
      },
    },
  });
  return { session, agent, writes, line, signIn, services: { session, client: agent, queryClient: new QueryClient() } };
}

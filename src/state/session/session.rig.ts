import { fakeReply, fakeStore } from '@/device/fake-device';
import { adoptLexicon, bootI18n, HostBook, WireAgent } from '@/foundation';
import { VisitLedger } from './ledger';
import { passRenewer } from './renewer';
import { deviceVault } from './vault';

export const MAPS = {
  endpoints: { ze3pvzv9mo: 'sign-in' },
  keys: {
    zk25ivy6sq: 'token',
    zkcpn46hqc: 'kind',
    zklp2vj1c8: 'ticker',
    zkzrun59pb: 'logo',
    zkpkrnk0nb: 'small',
    zkeby464v5: 'large',
    zkympsyw9n: 'time',
  },
};

export const ANN = { username: 'ann', password: 'secret' };
export const FRAME = { hosts: { mainApi: 'api.test' }, username: 'ann', sealKey: null };
export const GRANT = { bearer: 'Bearer old', tickerToken: null, marque: null };

interface Sent {
  url: string;
  headers: Record<string, string>;
  body: unknown;
}

/**
 * A kit over a scripted service. Answers are found by the last piece of the address: a reply's body, its status alone, a
 * whole reply or a function that gives one of them; without an answer the network fails.
 */
export function sessionKit(answers: Record<string, unknown> = {}, release = '2.0.0') {
  bootI18n('en');
  adoptLexicon(MAPS);
  const ledger = new VisitLedger({ clientKind: 'app-android', release });
  const shelves = { store: fakeStore(), secrets: fakeStore() };
  const sent: Sent[] = [];
  const agent = new WireAgent({
    hostBook: new HostBook('backend.site.test'),
    caller: () => ledger.callerCard(),
    signInAgain: () => renew(),
    line: {
      ship: async ({ url, headers, body }) => {
        sent.push({ url, headers, body });
        const given = answers[url.slice(url.lastIndexOf('/') + 1)];
        const answer = await (typeof given === 'function' ? given() : given);
        if (answer === undefined) throw new TypeError('Network request failed');
        if (typeof answer === 'number') return fakeReply(answer);
        return answer instanceof Object && 'header' in answer
          ? (answer as ReturnType<typeof fakeReply>)
          : fakeReply(200, answer);
      },
    },
  });
  const vault = deviceVault((secret) => (secret ? shelves.secrets : shelves.store));
  const kit = { agent, ledger, vault, site: 'https://site.test/' };
  let refusals = 0;
  const onRefused = () => {
    refusals += 1;
  };
  const renew = passRenewer(kit, { onRefused });
  return {
    kit,
    ledger,
    vault,
    shelves,
    sent,
    answers,
    renew,
    refusals: () => refusals,
    routes: () => sent.map(({ url }) => url.replace(/.*\//, '')),
  };
}

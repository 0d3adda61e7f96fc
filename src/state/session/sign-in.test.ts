import { expect, test, vi } from 'vitest';
import { fakeReply } from '@/device/fake-device';
import { adoptLexicon, faultCopy, i18n, StatusFault } from '@/foundation';
import { syncFlags } from './flag-sync';
import { backendRoot } from './member-backend';
import { refreshPassLexicon } from './pass-texts';
import { isSignInRefusal } from './refusals';
import { ANN, MAPS, sessionKit } from './session.rig';
import { dropMember, enrolMember, linkSignIn, passwordSignIn, pushMemberSettings, sortLoginReply } from './sign-in';

const PASS = { hosts: { mainApi: 'https://api.test/', proxy: 'gate.test' }, keys: { news: ' k ' }, appConfig: MAPS };
const MEMBER = { username: 'ann', settings: { rows: 3 }, translations: { en: { qtest: 'Hi' } }, appConfig: MAPS };

test.each([
  ['https://site.test/', 'https://backend.site.test'],
  ['HTTP://site.test/tv//', 'HTTP://backend.site.test/tv'],
  ['site.test', 'site.test'],
  ['', ''],
])('the backend of %j stands at %j', (site, root) => expect(backendRoot({ site })).toBe(root));

test('a login reply is a member, else a pass, else nothing', () => {
  const card = { username: 'ann', email: '', settings: {} };
  const hosts = { mainApi: 'api.test' };
  const setup = { hosts, sealKey: null };
  const cases: [unknown, unknown][] = [
    [
      { username: 'ann', hosts },
      { kind: 'member', member: card },
    ],
    [
      { username: '', hosts },
      { kind: 'pass', setup },
    ],
    [{ username: 'ann', settings: 'none' }, null],
    [
      { hosts: { mainApi: ' https://api.test// ', storage: null }, keys: 'k' },
      { kind: 'pass', setup },
    ],
    [{ hosts: { mainApi: 'api.test', proxy: '' } }, null],
    [{ hosts: { mainApi: 7 } }, null],
    ['<html>', null],
    [undefined, null],
  ];
  for (const [reply, sorted] of cases) expect(sortLoginReply(reply), JSON.stringify(reply)).toEqual(sorted);
});

test('a password opens a pass on its own hosts, with what the login brought along', async () => {
  const texts = { translations: { en: { qtest: 'Hello' } } };
  const grant = { data: { token: 'new', ticker: 'score', logo: { small: ' s.png ', large: '' } } };
  const { kit, ledger, vault, sent } = sessionKit({ login: PASS, 'sign-in': grant, translations: texts });
  adoptLexicon({ endpoints: {}, keys: {} });
  expect(await passwordSignIn(kit, { ...ANN, username: ' ann ' })).toEqual({ kind: 'pass' });
  expect(sent.map(({ url, body }) => [url, body])).toEqual([
    ['https://backend.site.test/api/login', { username: 'ann', pass: 'secret' }],
    ['https://api.test/api/sign-in', { username: 'ann', password: 'secret' }],
    ['https://backend.site.test/api/translations', undefined],
  ]);
  expect(ledger.snapshot()).toMatchObject({
    bearer: 'Bearer new',
    tickerToken: 'score',
    pass: { username: 'ann', sealKey: 'k' },
    passMarque: { small: 's.png', large: null },
  });
  expect(kit.agent.hostBook.subUrl('proxy', 'a')).toBe('https://gate.test/a');
  expect(await vault.passVisit.read()).toMatchObject({ authorization: 'Bearer new', username: 'ann' });
  expect(await vault.mapsRelease.read()).toBe('2.0.0');
});

test('free-form parts of a reply reach their place as the service wrote them', async () => {
  // The service has a field named like a language and one named like a setting and a flag.
  const named = { keys: { ...MAPS.keys, zkaaaaaaaa: 'en', zkbbbbbbbb: 'rows' } };
  const texts = { en: { qtest: 'Hello' } };
  const { kit, vault } = sessionKit({
    login: { ...MEMBER, appConfig: named },
    translations: { translations: texts },
    'feature-flags': { flags: { rows: true } },
  });
  adoptLexicon(named);
  expect(await passwordSignIn(kit, ANN)).toEqual({
    kind: 'member',
    member: { username: 'ann', email: '', settings: { rows: 3 } },
  });
  expect(await vault.lexicon.read()).toEqual(MEMBER.translations);
  expect(await vault.wireMaps.read()).toEqual(named);
  expect(i18n.t('qtest')).toBe('Hi');
  expect(await refreshPassLexicon(kit)).toBe(true);
  expect(await vault.lexicon.read()).toEqual(texts);
  await syncFlags(kit);
  expect(await vault.wireMaps.read()).toEqual({ ...named, flags: { rows: true } });
});

test.each([
  ['a page for maintenance', { login: fakeReply(200, '<html>') }, MAPS, '"username"'],
  ['an empty reply', { login: {} }, MAPS, '"hosts"'],
  ['no wire names', { login: { ...PASS, appConfig: null } }, { endpoints: {}, keys: {} }, 'ze3pvzv9mo'],
  ['no token', { login: PASS, 'sign-in': { data: { token: '' } } }, MAPS, 'access token'],
])(
  'a sign-in answered with %s is no mistake of the viewer, and the console names what is missing',
  async (_, answers, maps, missing) => {
    const warn = vi.spyOn(console, 'warn').mockImplementation(() => {});
    const { kit } = sessionKit(answers);
    adoptLexicon(maps);
    const fault = await passwordSignIn(kit, ANN).catch((error: unknown) => error);
    expect([faultCopy(fault), isSignInRefusal(fault)]).toEqual([i18n.t('qe1hmr46'), false]);
    expect(warn.mock.calls.flat().join()).toContain(missing);
    expect(kit.agent.hostBook.mainHost()).toBe('backend.site.test');
    warn.mockRestore();
  },
);

test('a refused sign-in fails as it was refused, and without a site nothing is asked', async () => {
  const { kit, sent } = sessionKit({ login: 401 });
  await expect(passwordSignIn(kit, ANN)).rejects.toMatchObject({ status: 401 });
  sent.length = 0;
  await expect(passwordSignIn({ ...kit, site: '' }, ANN)).rejects.toThrow('No backend url configured');
  expect(sent).toEqual([]);
});

test.each([
  ['a pass', { ...PASS, credentials: ANN }, { status: 'pass', credentials: ANN }],
  ['a member', { ...MEMBER, credentials: ANN }, { status: 'ok', credentials: ANN }],
  ['no credentials', MEMBER, { status: 'invalid' }],
  ['a refusal', 403, { status: 'invalid' }],
  ['no JSON', fakeReply(200, 'ok'), { status: 'invalid' }],
  ['a broken service', 500, { status: 'unreachable' }],
  ['no network', undefined, { status: 'unreachable' }],
])('a sign-in link answered with %s', async (_, login, outcome) => {
  const { kit } = sessionKit({ login, 'sign-in': { data: { token: 'new' } } });
  expect(await linkSignIn(kit, 'once', async (username) => username === 'ann')).toMatchObject(outcome);
});

test('enrolment, settings and removal tell what became of them', async () => {
  const { kit, answers, routes, sent } = sessionKit({ register: { username: 'ann' }, login: MEMBER });
  const enrol = () => enrolMember(kit, ' ann ', 'ann@site.test', 'secret');
  expect(await enrol()).toMatchObject({ account: { username: 'ann' }, error: null });
  // The texts did not come with the enrolment.
  expect(routes()).toEqual(['register', 'login']);
  for (const [status, error] of [
    [409, 'taken'],
    [400, 'missing-field'],
    [500, 'unavailable'],
  ]) {
    answers.register = status;
    expect(await enrol()).toEqual({ account: null, error });
  }
  answers.setSettings = { username: 'ann', settings: { rows: 4 } };
  expect(await pushMemberSettings(kit, ANN, { rows: 4 })).toMatchObject({ settings: { rows: 4 } });
  expect(sent.at(-1)?.body).toEqual({ username: 'ann', pass: 'secret', settings: { rows: 4 } });
  answers.setSettings = 500;
  expect(await pushMemberSettings(kit, ANN, { rows: 4 })).toBeNull();
  for (const [status, gone] of [
    [200, true],
    [404, true],
    [500, false],
  ]) {
    answers.deleteAccount = status;
    expect(await dropMember(kit, ANN)).toBe(gone);
  }
  expect(sent.at(-1)?.body).toEqual({ username: 'ann', pass: 'secret' });
  expect(await dropMember({ ...kit, site: '' }, ANN)).toBe(false);
});

test('a refused sign-in is told from one that went wrong', () => {
  const refusals = [400, 401, 402, 403, 404, 500].filter((status) => isSignInRefusal(new StatusFault(status, 'a', '')));
  expect(refusals).toEqual([400, 401, 402, 403]);
  expect(isSignInRefusal(new TypeError())).toBe(false);
});

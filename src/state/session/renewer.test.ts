import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { fakeReply } from '@/device/fake-device';
import { keepVisitRecord, visitRecord } from './pass-visit';
import { relaunchPassWay, reloginMember, reloginPassVisit } from './renewer';
import { ANN, FRAME, GRANT, MAPS, sessionKit } from './session.rig';

const FRESH = { data: { token: 'new' } };
const LOGIN = { hosts: FRAME.hosts, appConfig: MAPS };
const never = () => new Promise(() => {});

beforeEach(() => vi.useFakeTimers());
afterEach(() => vi.useRealTimers());

/** A television on which Ann is signed in and her sign-in is saved. */
async function signedIn(answers: Parameters<typeof sessionKit>[0]) {
  const session = sessionKit(answers);
  const { kit, vault, ledger } = session;
  await vault.signin.keep(ANN);
  await keepVisitRecord(kit, visitRecord(FRAME, GRANT));
  ledger.openPass(FRAME, { ...GRANT, marque: { small: 's.png', large: null } });
  return session;
}

test('calls that ask together share one renewal', async () => {
  const { renew, routes, ledger, vault } = await signedIn({ 'sign-in': FRESH });
  expect(await Promise.all([renew(), renew()])).toEqual([true, true]);
  expect(routes()).toEqual(['sign-in']);
  expect(ledger.snapshot()).toMatchObject({ bearer: 'Bearer new', passMarque: { small: 's.png' } });
  expect(await vault.passVisit.read()).toMatchObject({ authorization: 'Bearer new' });
});

test('after a failed renewal none is tried for half a minute, and the visit stays', async () => {
  const { renew, routes, answers, ledger, refusals } = await signedIn({ 'sign-in': 500 });
  expect(await renew()).toBe(false);
  answers['sign-in'] = FRESH;
  vi.advanceTimersByTime(29_999);
  expect([await renew(), routes().length, ledger.snapshot().bearer]).toEqual([false, 1, 'Bearer old']);
  vi.advanceTimersByTime(1);
  expect([await renew(), refusals()]).toEqual([true, 0]);

  answers['sign-in'] = 500;
  expect(await renew()).toBe(false);
  answers['sign-in'] = FRESH;
  vi.setSystemTime(Date.now() - 3_600_000);
  expect(await renew()).toBe(true);
});

test('a renewal that stalls counts as failed, and its late answer changes nothing', async () => {
  let answer = (_: unknown) => {};
  const { renew, answers, ledger, vault } = await signedIn({ 'sign-in': () => new Promise((done) => (answer = done)) });
  const stalled = renew();
  await vi.advanceTimersByTimeAsync(60_000);
  expect(await stalled).toBe(false);
  answers['sign-in'] = FRESH;
  await vi.advanceTimersByTimeAsync(30_000);
  expect(await renew()).toBe(true);
  answer({ data: { token: 'late' } });
  await vi.advanceTimersByTimeAsync(0);
  expect(ledger.snapshot().bearer).toBe('Bearer new');
  expect(await vault.passVisit.read()).toMatchObject({ authorization: 'Bearer new' });
});

test.each([
  ['no saved sign-in', null, 0, false],
  ["another account's sign-in", { username: 'bob', password: 'secret' }, 0, false],
  ['a sign-in that the service refuses', ANN, 1, true],
])('%s ends the visit', async (_, saved, requests, refused) => {
  const { renew, vault, ledger, sent, refusals } = await signedIn({ 'sign-in': 401 });
  await vault.signin.keep(saved);
  expect(await renew()).toBe(false);
  expect([sent.length, refusals()]).toEqual([requests, 1]);
  expect(ledger.snapshot()).toMatchObject({ pass: null, passRefused: refused });
  expect(await vault.passVisit.read()).toBeNull();
});

test('only a device that was removed forgets its password', async () => {
  const { renew, kit, vault, ledger, answers } = await signedIn({ 'sign-in': fakeReply(403, { message: 'Unpaid' }) });
  expect(await renew()).toBe(false);
  expect(await vault.signin.read()).toEqual(ANN);

  answers['sign-in'] = fakeReply(403, { removed: true });
  const nameAlone = { username: 'ann', password: '' };
  ledger.openPass(FRAME, GRANT);
  expect(await renew()).toBe(false);
  expect([await vault.signin.read(), ledger.snapshot().passRefused]).toEqual([nameAlone, true]);

  answers.login = LOGIN;
  await vault.signin.keep(ANN);
  await keepVisitRecord(kit, visitRecord(FRAME, GRANT));
  expect(await relaunchPassWay(kit)).toBeNull();
  expect(await vault.signin.read()).toEqual(nameAlone);
});

test('a visit that the user closes is not brought back by a renewal on its way', async () => {
  const { renew, kit, answers, ledger, vault } = await signedIn({});
  answers['sign-in'] = async () => {
    ledger.closePass();
    await keepVisitRecord(kit, null);
    return FRESH;
  };
  expect(await renew()).toBe(false);
  expect([ledger.snapshot().bearer, await vault.passVisit.read()]).toEqual([null, null]);
});

test('a new release signs in again for fresh setup, the same one opens what is stored', async () => {
  const texts = { translations: { en: { qtest: 'Hi' } } };
  const { kit, routes, ledger } = await signedIn({ login: LOGIN, 'sign-in': FRESH, translations: texts });
  ledger.closePass();
  expect(await relaunchPassWay(kit)).toBe('refreshed');
  expect(routes()).toEqual(['login', 'sign-in', 'translations']);
  ledger.closePass();
  expect(await relaunchPassWay(kit)).toBe('restored');
  expect([routes().length, ledger.snapshot().bearer]).toEqual([3, 'Bearer new']);
});

test('a launch waits ten seconds for a sign-in, then opens what is stored and drops the late answer', async () => {
  let answer = (_: unknown) => {};
  const { kit, ledger, routes } = await signedIn({ login: () => new Promise((done) => (answer = done)) });
  ledger.closePass();
  const way = relaunchPassWay(kit);
  await vi.advanceTimersByTimeAsync(9999);
  expect(ledger.snapshot().pass).toBeNull();
  await vi.advanceTimersByTimeAsync(1);
  expect(await way).toBe('restored');
  answer(LOGIN);
  await vi.advanceTimersByTimeAsync(0);
  expect([routes(), ledger.snapshot().bearer]).toEqual([['login'], 'Bearer old']);
});

test.each([
  ['refuses', 401, null, true],
  ['is out of reach', undefined, 'restored', false],
  ['no longer knows the pass', { username: 'ann' }, 'restored', false],
])('at a new release the service %s', async (_, login, way, refused) => {
  const { kit, ledger } = await signedIn({ login });
  ledger.closePass();
  expect(await relaunchPassWay(kit)).toBe(way);
  expect(ledger.snapshot()).toMatchObject({ passRefused: refused, pass: way && FRAME });
});

test('a member signs in again only as a member, and as themselves, whatever name was typed', async () => {
  const { kit, answers, vault } = await signedIn({ login: LOGIN });
  expect(await reloginMember(kit, 'ann')).toBe('kept');
  answers.login = { username: 'ann ', appConfig: MAPS };
  expect(await reloginMember(kit, 'bob')).toBe('kept');
  expect(await vault.mapsRelease.read()).toBeNull();
  await vault.signin.keep({ username: 'ann@site.test', password: 'secret' });
  expect(await reloginMember(kit, 'ann')).toBe('refreshed');
  expect(await vault.mapsRelease.read()).toBe('2.0.0');
  answers.login = never;
  expect([await reloginMember(kit, 'ann'), await reloginPassVisit(kit)]).toEqual(['current', 'current']);
});

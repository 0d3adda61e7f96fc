import { afterAll, beforeAll, expect, test, vi } from 'vitest';
import type { HttpReply, HttpSend } from '@/device';
import { fakeDevice, fakeStore } from '@/device/fake-device';
import { DemoClient } from '../../demo/client.fixture';
import { SITE } from '../../demo/hosts';

const ACCOUNT = { username: 'demo', password: 'demo' };

let service: DemoClient;
beforeAll(async () => {
  service = await DemoClient.start();
});
afterAll(() => service.stop());

/** The service's hosts are paths of the one loopback server. */
const send: HttpSend = async ({ method, url, headers, body, signal }): Promise<HttpReply> => {
  const init = { method, headers, body, signal };
  const reply = await fetch(url.replace(/^https:\/\//, `${service.origin}/~`), init);
  return {
    ok: reply.ok,
    status: reply.status,
    url,
    header: (name) => reply.headers.get(name),
    text: () => reply.text(),
    json: () => reply.json(),
  };
};

const newShelves = () => ({ store: fakeStore(), secrets: fakeStore() });

/** One start of the application: nothing is left of an earlier one but what the device's shelves hold. */
async function start(shelves: ReturnType<typeof newShelves>, uid: string) {
  vi.resetModules();
  const { installDevice } = await import('@/device');
  const base = fakeDevice();
  installDevice({ ...base, ...shelves, send, facts: { ...base.facts, uid } });
  const { bootI18n, devicePersona, HostBook, WireAgent } = await import('@/foundation');
  const state = await import('@/state');
  bootI18n('en');
  const ledger = new state.VisitLedger({ clientKind: 'app-android', release: '1.0.0', hardware: devicePersona });
  let renew = async () => false;
  const agent = new WireAgent({
    hostBook: new HostBook(`backend.${SITE}`),
    caller: () => ledger.callerCard(),
    signInAgain: () => renew(),
  });
  const kit = { agent, ledger, vault: state.visitVault, site: `https://${SITE}/` };
  renew = state.passRenewer(kit);
  await state.prepareWireMaps(kit, null);
  const keepsLogin = async (username: string) => (await state.roamPrefs.globalFor(username)).saveLogin;
  const cameBack = await state.launchPassVisit(kit, keepsLogin, state.relaunchPassVisit);
  return { ...state, kit, ledger, cameBack };
}

type Television = Awaited<ReturnType<typeof start>>;

async function signIn({ kit, passwordSignIn }: Television): Promise<void> {
  expect(await passwordSignIn(kit, ACCOUNT)).toEqual({ kind: 'pass' });
  await kit.vault.signin.keep(ACCOUNT);
}

/** The preferences of a viewer, tied to the service. */
async function openPrefs({ ledger, kit, roamPrefs, roamRemote }: Television) {
  ledger.setViewer(1);
  roamPrefs.follow(ledger, roamRemote(kit.agent));
  await vi.waitFor(() => expect(roamPrefs.settled()).toBe(true));
  expect(await roamPrefs.sync()).toBe('ok');
  return roamPrefs;
}

async function received(): Promise<string[]> {
  const reply = await service.control('GET', 'received');
  await service.control('DELETE', 'received');
  return (await reply.json()).received.map(({ host, path }: Record<string, string>) => `${host}/${path}`);
}

test('a sign-in lives through restarts, a dead bearer and a second television, and leaves no bearer behind', async () => {
  const shelves = newShelves();
  const first = await start(shelves, 'bedroom');
  expect(first.cameBack).toBe(false);
  await signIn(first);
  const bearer = first.ledger.snapshot().bearer as string;
  expect([...shelves.secrets.values.values()].join()).toContain(bearer);
  expect([...shelves.store.values.values()].join()).not.toContain(bearer);

  await received();
  const bedroom = await start(shelves, 'bedroom');
  expect(bedroom.cameBack).toBe(true);
  expect(bedroom.ledger.snapshot()).toMatchObject({ bearer, pass: { username: 'demo' } });
  expect(await received()).toEqual([]);

  await service.control('POST', 'expire');
  const languages = () => bedroom.fetchLanguages(bedroom.kit.agent);
  const [one, two] = await Promise.all([languages(), languages()]);
  expect(one.length).toBeGreaterThan(0);
  expect(two).toEqual(one);
  expect((await received()).filter((path) => path.endsWith('/sign-in'))).toHaveLength(1);
  const renewed = bedroom.ledger.snapshot().bearer as string;
  expect(renewed).not.toBe(bearer);

  const kitchen = await start(newShelves(), 'kitchen');
  await signIn(kitchen);
  const mine = await openPrefs(bedroom);
  const theirs = await openPrefs(kitchen);
  theirs.patchViewer({ seekStepSec: 30 });
  expect(await theirs.sync()).toBe('ok');
  mine.patchViewer({ seekStepSec: 5 });
  expect(await mine.sync()).toBe('clash');
  expect(await mine.resolveClashes({ 'viewers/1/seekStepSec': 'mine' })).toBe('ok');
  expect(await theirs.sync()).toBe('ok');
  expect([mine.viewer().seekStepSec, theirs.viewer().seekStepSec]).toEqual([5, 5]);

  await bedroom.closePassVisit(bedroom.kit);
  const left = [...shelves.store.values.values(), ...shelves.secrets.values.values()].join();
  for (const gone of [bearer, renewed]) expect(left).not.toContain(gone.replace('Bearer ', ''));
  expect((await start(shelves, 'bedroom')).cameBack).toBe(false);
});

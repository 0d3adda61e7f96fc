import { expect, test } from 'vitest';
import { fakeStore } from '@/device/fake-device';
import { flagOn } from '@/foundation';
import { syncFlags } from './flag-sync';
import { adoptSetup, releaseIsStale, stampRelease } from './kept-setup';
import { visitRecord } from './pass-visit';
import { ANN, FRAME, GRANT, MAPS, sessionKit } from './session.rig';
import { deviceVault } from './vault';

test('secrets lie apart from everything else', async () => {
  const { vault, shelves } = sessionKit();
  await vault.signin.keep(ANN);
  await vault.passVisit.keep(visitRecord(FRAME, GRANT));
  await vault.lexicon.keep({ en: {} });
  await vault.wireMaps.keep({});
  await vault.mapsRelease.keep('1.0.0');
  expect([...shelves.secrets.values.keys()]).toEqual(['@tarn/auth-login', '@tarn/pass-visit']);
  expect([...shelves.store.values]).toEqual([
    ['@tarn/app-translations', '{"en":{}}'],
    ['@tarn/app-config', '{}'],
    ['@tarn/app-config-version', '1.0.0'],
  ]);
});

test('an older write that the storage finishes late never undoes a sign-out', async () => {
  const secrets = fakeStore();
  const set = secrets.set;
  secrets.set = async (key, value) => {
    await new Promise((done) => setTimeout(done, 10));
    await set(key, value);
  };
  const { passVisit } = deviceVault(() => secrets);
  const written = passVisit.keep(visitRecord(FRAME, GRANT));
  const erased = passVisit.keep(null);
  expect(await passVisit.read()).toBeNull();
  await Promise.all([written, erased]);
  expect(secrets.values.size).toBe(0);
});

test('what is stored but unreadable counts as absent, and a failing storage as an empty one', async () => {
  const { vault, shelves } = sessionKit();
  for (const text of ['{"username":', '[]', '7', 'null', '']) {
    shelves.secrets.values.set('@tarn/pass-visit', text);
    expect(await vault.passVisit.read(), text).toBeNull();
  }
  for (const saved of [{ username: 'ann' }, { username: 7, password: 'secret' }]) {
    shelves.secrets.values.set('@tarn/auth-login', JSON.stringify(saved));
    expect(await vault.signin.read()).toBeNull();
  }
  const broken = deviceVault(() => {
    throw new Error('No storage');
  });
  await broken.signin.keep(ANN);
  expect(await broken.signin.read()).toBeNull();
});

test('setup replaces the sections that it carries, and counts as adopted only when it was stored', async () => {
  const { kit, vault, shelves } = sessionKit();
  const adopt = async (maps: unknown) => [await adoptSetup(kit, maps), await vault.wireMaps.read()];
  expect(await adopt(null)).toEqual([false, null]);
  expect(await adopt([1])).toEqual([true, [1]]);
  const first = { endpoints: { zeaaaaaaaa: 'a', zebbbbbbbb: 'b' }, flags: { old: true } };
  expect(await adopt(first)).toEqual([true, first]);
  const second = { endpoints: { zeaaaaaaaa: 'c' }, flags: null };
  const both = { endpoints: { zeaaaaaaaa: 'c' }, flags: { old: true } };
  expect(await adopt(second)).toEqual([true, both]);
  for (const without of [{}, { other: {} }, [2]]) expect(await adopt(without)).toEqual([false, both]);
  shelves.store.set = async () => {
    throw new Error('The storage is full');
  };
  expect(await adopt(first)).toEqual([false, both]);
  expect(await adoptSetup({ ledger: kit.ledger }, first)).toBe(false);
});

test('setup is stale until the running release is stamped, and without readable maps; a build without a release has none to stamp', async () => {
  const { kit, shelves } = sessionKit({}, '2.0.0');
  await kit.vault.wireMaps.keep(MAPS);
  await kit.vault.mapsRelease.keep('1.0.0');
  expect(await releaseIsStale(kit)).toBe(true);
  await stampRelease(kit);
  expect(await releaseIsStale(kit)).toBe(false);
  const { store } = shelves;
  const whole = store.values.get('@tarn/app-config') as string;
  const having = (sections: object) => JSON.stringify({ ...JSON.parse(whole), ...sections });
  const damages = [{ endpoints: undefined }, { keys: undefined }, { keys: {} }].map(having);
  for (const damaged of [whole.slice(1), '[]', ...damages]) {
    await store.set('@tarn/app-config', damaged);
    expect(await releaseIsStale(kit)).toBe(true);
  }
  const unnamed = { ...kit, ledger: sessionKit({}, '').ledger };
  await stampRelease(unnamed);
  expect([await releaseIsStale(unnamed), shelves.store.values.get('@tarn/app-config-version')]).toEqual([
    false,
    '2.0.0',
  ]);
});

test('fetched flags replace the stored ones and keep the other sections', async () => {
  const { kit, vault, answers, sent } = sessionKit();
  answers['feature-flags'] = { flags: { polls: 'on' }, keys: null, motto: 'hello' };
  await vault.wireMaps.keep({ keys: { zkaaaaaaaa: 'a' }, flags: { old: true } });
  expect(await syncFlags(kit)).toBe(true);
  expect(await vault.wireMaps.read()).toEqual({ keys: { zkaaaaaaaa: 'a' }, flags: { polls: 'on' } });
  expect(flagOn('polls')).toBe(true);
  answers['feature-flags'] = { motto: 'hello' };
  expect(await syncFlags(kit)).toBe(false);
  expect(await syncFlags({ ...kit, site: '' })).toBe(false);
  expect([flagOn('polls'), sent.length]).toEqual([true, 2]);
});

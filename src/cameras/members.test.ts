import { beforeEach, expect, test, vi } from 'vitest';
import { fakeStore } from '@/device/fake-device';

let shelves: { store: ReturnType<typeof fakeStore>; secrets: ReturnType<typeof fakeStore> };

const camera = (id: string, more: object = {}) => ({
  id,
  name: id,
  url: `https://cameras.test/${id}`,
  addedAt: 1,
  ...more,
});
const card = (username: string, settings: object = {}) => ({ username, email: `${username}@site.test`, settings });

/** The application as it starts on this device; the service answers `login` with what a test sets. */
async function start() {
  vi.resetModules();
  const { installDevice } = await import('@/device');
  const { fakeDevice } = await import('@/device/fake-device');
  installDevice(fakeDevice(shelves));
  const { sessionKit } = await import('@/state/session/session.fixture');
  const [book, sights] = await Promise.all([import('./member-book'), import('./ledger')]);
  const service = sessionKit();
  await book.membersReady();
  const active = () => book.readMemberBook().activeUsername;
  const names = () => sights.sightStill().cameras.map(({ name }) => name);
  return { ...service, ...book, ...sights, active, names };
}

beforeEach(() => {
  shelves = { store: fakeStore(), secrets: fakeStore() };
});

test('a member who has signed in here comes back without a line, and finds the cameras as they were', async () => {
  let tv = await start();
  tv.answers.login = card('Alice', { cameras: [camera('porch')], language: '' });
  expect(await tv.signIn(tv.kit, 'alice', 'lantern')).toBe('ok');
  expect(tv.readMemberBook()).toMatchObject({ activeUsername: 'Alice', pendingLocale: null });
  tv.renameSight('porch', 'Front door');
  tv.clearLocalMember();

  tv = await start();
  expect(tv.active()).toBeNull();
  expect(await tv.signIn(tv.kit, ' ALICE ', 'wrong')).toBe('wrong');
  expect(await tv.signIn(tv.kit, ' ALICE ', 'lantern')).toBe('offline');
  expect([tv.active(), tv.names()]).toEqual(['Alice', ['Front door']]);

  tv.answers.login = 403;
  expect(await tv.signIn(tv.kit, 'alice', 'lantern')).toBe('wrong');
  expect(await tv.signIn(tv.kit, 'bob', 'lantern')).toBe('unhandled');
  delete tv.answers.login;
  await expect(tv.signIn(tv.kit, 'bob', 'lantern')).rejects.toThrow();
  expect([...shelves.store.values.values()].join()).not.toContain('lantern');
});

test('nobody sees the cameras of another member, and each finds their own again', async () => {
  // Kept by an earlier release, in the open and without a name.
  const old = { cameras: [camera('old', { url: 'rtsp://admin:pw@host/1' })], recordings: [], loaded: true };
  shelves.store.values.set('@tarn/cameras', JSON.stringify(old));
  let tv = await start();
  expect(shelves.store.values.has('@tarn/cameras')).toBe(false);

  tv.answers.login = card('alice');
  await tv.signIn(tv.kit, 'alice', 'lantern');
  expect(tv.names()).toEqual(['old']);
  tv.clearLocalMember();
  tv.answers.login = card('bob');
  await tv.signIn(tv.kit, 'bob', 'bobbin');
  expect(tv.names()).toEqual([]);
  tv.createSight({ name: 'Yard', url: 'https://cameras.test/yard' });
  expect(tv.createSight({ name: 'Again', url: 'https://cameras.test/yard' }).name).toBe('Yard');
  tv.clearLocalMember();

  tv = await start();
  await tv.signIn(tv.kit, 'alice', 'lantern');
  expect(tv.names()).toEqual(['old']);
  expect(await tv.eraseActiveMember(tv.kit)).toBe(false);
  expect(tv.names()).toEqual([]);
  await tv.signIn(tv.kit, 'bob', 'bobbin');
  expect(tv.names()).toEqual(['Yard']);
});

test('a change that never reached the backend is not overwritten by it', async () => {
  const tv = await start();
  tv.answers.login = card('alice', { cameras: [camera('porch')] });
  await tv.signIn(tv.kit, 'alice', 'lantern');
  tv.renameSight('porch', 'Front door');
  await tv.sendMemberSettings(tv.kit, null);
  await tv.signIn(tv.kit, 'alice', 'lantern');
  expect(tv.names()).toEqual(['Front door']);

  tv.answers.setSettings = card('alice');
  await tv.sendMemberSettings(tv.kit, 'es');
  expect(tv.sent.at(-1)?.body).toMatchObject({ settings: { cameras: [{ name: 'Front door' }], language: 'es' } });
  await tv.signIn(tv.kit, 'alice', 'lantern');
  expect(tv.names()).toEqual(['porch']);
});

test('one bad record costs nothing but itself', async () => {
  const records = [
    null,
    { id: 'x' },
    camera('porch', { name: undefined, settings: { audio: true }, room: ' Hall  way ' }),
  ];
  shelves.secrets.values.set(
    '@tarn/cameras',
    JSON.stringify({ cameras: records, recordings: [7, { id: 'c', url: '/c' }] }),
  );
  const tv = await start();
  const { cameras, recordings } = tv.sightStill();
  expect(cameras).toMatchObject([
    { id: 'porch', name: 'cameras.test', room: 'Hall way', settings: { audio: true, sleep: false, engine: 'auto' } },
  ]);
  expect(recordings).toEqual([{ id: 'c', url: '/c' }]);
});

test('cameras that could not be read at the start are not lost to the first change', async () => {
  shelves.secrets.values.set('@tarn/cameras', JSON.stringify({ cameras: [camera('porch')], recordings: [] }));
  const { get } = shelves.secrets;
  shelves.secrets.get = async () => {
    throw new Error('locked');
  };
  const tv = await start();
  expect(tv.names()).toEqual([]);
  shelves.secrets.get = get;
  tv.createSight({ name: 'Yard', url: 'https://cameras.test/yard' });
  await vi.waitFor(() => expect(tv.names()).toEqual(['porch', 'Yard']));
  await vi.waitFor(() => expect(shelves.secrets.values.get('@tarn/cameras')).toContain('porch'));
});

test('joining names the first thing that is wrong', async () => {
  const tv = await start();
  const form = { username: 'alice', email: 'a@site.test', password: 'lantern' };
  const join = (change: object) => tv.joinMember(tv.kit, { ...form, ...change });
  expect(await join({ username: ' al ', email: '' })).toBe('username');
  expect(await join({ email: 'a@site' })).toBe('email');
  expect(await join({ password: '12345' })).toBe('password');
  expect(tv.sent).toEqual([]);
  tv.answers.register = 409;
  expect(await join({})).toBe('taken');
  tv.answers.register = { ...card('alice'), translations: {} };
  expect(await join({})).toBeNull();
  expect(await join({ username: 'ALICE ' })).toBe('taken');
});

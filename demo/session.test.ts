import { connect } from 'node:net';
import { afterAll, beforeAll, beforeEach, expect, test, vi } from 'vitest';
import { DemoClient } from './client.rig.ts';

let client: DemoClient;
beforeAll(async () => {
  client = await DemoClient.start();
});
beforeEach(async () => {
  await client.control('POST', 'reset', {});
  client.bearer = '';
});
afterAll(() => client.stop());

const login = (body: unknown) => client.call('backend', 'api/login', { method: 'POST', body });

test('the backend tells a pass from a member, and refuses a wrong password', async () => {
  const pass = await (await login({ username: ' demo ', pass: 'demo' })).json();
  expect(pass).toMatchObject({
    hosts: { mainApi: 'api.demo.test' },
    appConfig: { endpoints: { ze3pvzv9mo: 'account/sign-in' } },
  });
  expect(pass.username).toBeUndefined();

  const member = await (await login({ username: 'camera', pass: 'camera' })).json();
  expect(member).toMatchObject({ username: 'camera', settings: {} });
  expect(member.hosts).toBeUndefined();

  expect((await login({ username: 'demo', pass: 'Demo' })).status).toBe(401);
  expect((await login({ username: '__proto__', pass: '' })).status).toBe(401);
});

test("a member's account is changed and deleted only with its password", async () => {
  const ask = async (route: string, body: object) =>
    (await client.call('backend', `api/${route}`, { method: 'POST', body: { username: 'garden', ...body } })).status;
  const settings = { cameras: [{ id: 'gate' }], recordings: [] };
  for (const proof of [{}, { pass: '' }, { pass: 'Garden' }]) {
    expect(await ask('setSettings', { ...proof, settings })).toBe(401);
    expect(await ask('deleteAccount', proof)).toBe(401);
  }
  expect(await (await login({ username: 'garden', pass: 'garden' })).json()).toHaveProperty('settings', {});
  expect(await ask('setSettings', { pass: 'garden', settings })).toBe(200);
  expect(await (await login({ username: 'garden', pass: 'garden' })).json()).toMatchObject({ settings });
  expect(await ask('deleteAccount', { pass: 'garden' })).toBe(200);
  expect(await ask('deleteAccount', { pass: 'garden' })).toBe(404);
});

test('the main host answers only requests with a valid bearer', async () => {
  const languages = () => client.call('api', 'api/account/languages');
  expect((await languages()).status).toBe(401);
  await client.signIn();
  expect((await languages()).status).toBe(200);
  expect((await languages()).headers.get('date')).toBeTruthy();
  await client.control('POST', 'expire');
  expect((await languages()).status).toBe(401);
  await client.signIn();
  expect((await languages()).status).toBe(200);
});

test('a device that is removed is signed out, and its next sign-in is refused once', async () => {
  const television = { 'x-device-uuid': 'tv-1' };
  const signIn = async (headers = {}) => {
    const reply = await client.call('api', 'api/account/sign-in', {
      method: 'POST',
      body: { username: 'new', password: 'new' },
      headers,
    });
    const { data } = await reply.json();
    return { status: reply.status, authorization: `Bearer ${data?.access_token}` };
  };
  const status = async (authorization: string) =>
    (await client.call('api', 'api/account/languages', { headers: { authorization } })).status;
  const removed = await signIn(television);
  const other = await signIn({ 'x-device-uuid': 'phone-1' });
  client.bearer = other.authorization;
  const [seat] = await client.data('devices/list');
  expect((await client.write('DELETE', `devices/one/${seat.id}`)).status).toBe(200);
  expect([await status(removed.authorization), await status(other.authorization)]).toEqual([401, 200]);
  expect([(await signIn(television)).status, (await signIn(television)).status]).toEqual([403, 200]);
});

test('preferences come back as they were written', async () => {
  await client.signIn('new');
  expect(await client.data('account/preferences')).toBeNull();
  const text = JSON.stringify({ 1: { rewindIntrval: 30 } });
  await client.write('PUT', 'account/preferences', { data: text });
  expect(await client.data('account/preferences')).toEqual({ data: text });
});

test('a television signs in by a code that another device approves, once, and only until the code expires', async () => {
  const open = async () => (await client.call('backend', 'api/code', { method: 'POST', body: {} })).json();
  const poll = (token: string) =>
    client.call('backend', 'api/auth', { method: 'POST', headers: { 'x-auth-token': token } });
  const approve = (code: string, password = 'demo') =>
    client.call('backend', 'api/code', { method: 'PUT', body: { code, username: 'demo', password } });

  const ticket = await open();
  expect((await poll(ticket.token)).status).toBe(404);
  expect((await approve(ticket.code, 'wrong')).status).toBe(401);
  expect(await (await approve(ticket.code)).json()).toEqual({ success: true });
  expect(await (await poll(ticket.token)).json()).toEqual({ username: 'demo', password: 'demo' });
  expect((await poll(ticket.token)).status).toBe(410);

  const late = await open();
  vi.useFakeTimers({ toFake: ['Date'], now: Date.now() + 6 * 60_000 });
  expect((await approve(late.code)).status).toBe(410);
  expect((await poll(late.token)).status).toBe(410);
  vi.useRealTimers();
});

test('asking for codes too often is answered with the seconds to wait', async () => {
  const ask = () =>
    client.call('backend', 'api/code', { method: 'POST', body: { device_identifier: 'tv-1', device_name: 'TV' } });
  const replies = [];
  for (let count = 0; count < 12; count++) replies.push(await ask());
  const refused = replies.at(-1) as Response;
  expect(refused.status).toBe(429);
  expect((await refused.json()).data.ttl).toBeGreaterThan(0);
});

test('unknown hosts, routes and paths out of the served folders get a plain 404 in JSON', async () => {
  await client.signIn();
  for (const path of [
    '/~example.com/api/login',
    '/~constructor/',
    '/~api.demo.test/api/no/such/route',
    '/~api.demo.test/',
    '/~storage.demo.test/../../package.json',
    '/~storage.demo.test/%2e%2e%2f%2e%2e%2fpackage.json',
    '/~play.demo.test/%2e%2e/%2e%2e/package.json',
    '/~play.demo.test/film/%2e%2e%2f%2e%2e%2fserver.ts',
    '/~backend.demo.test/api/%zz',
  ]) {
    const reply = await new Promise<string>((done) => {
      const socket = connect(Number(new URL(client.origin).port), '127.0.0.1');
      const chunks: Buffer[] = [];
      socket.on('data', (chunk) => chunks.push(chunk)).on('close', () => done(Buffer.concat(chunks).toString()));
      socket.write(`GET ${path} HTTP/1.1\r\nhost: x\r\nauthorization: ${client.bearer}\r\nconnection: close\r\n\r\n`);
    });
    expect(reply, path).toMatch(/^HTTP\/1.1 404 .*content-type: application\/json.*\{"message":"Not found"\}$/s);
  }
});

test('control: a route is delayed, failed for a while or dropped, and what came in can be read without secrets', async () => {
  await client.signIn();
  await client.control('POST', 'troubles', { path: 'account/languages', status: 503, times: 1 });
  await client.control('POST', 'troubles', { path: 'account/preferences', drop: true });
  expect((await client.call('api', 'api/account/languages')).status).toBe(503);
  expect((await client.call('api', 'api/account/languages')).status).toBe(200);
  await expect(client.call('api', 'api/account/preferences')).rejects.toThrow();
  await client.control('POST', 'calm');
  expect((await client.call('api', 'api/account/preferences')).status).toBe(200);

  await client.control('POST', 'dark', { ms: 60_000 });
  await expect(client.call('api', 'api/account/languages')).rejects.toThrow();
  await client.control('POST', 'dark', { ms: 0 });
  expect((await client.call('api', 'api/account/languages')).status).toBe(200);

  // Any page that is open in the same browser can send these.
  for (const origin of ['https://strange.test', 'http://127.0.0.1:1', 'null', client.origin]) {
    const { status } = await client.raw('/~control/calm', { method: 'POST', headers: { origin } });
    expect(status, origin).toBe(origin === client.origin ? 200 : 403);
  }

  const received = await (await client.control('GET', 'received?path=account/sign-in')).text();
  expect(received).toContain('"username":"demo"');
  expect(received).not.toContain('"password":"demo"');
  expect(received).not.toContain(client.bearer);
});

import { beforeAll, expect, test } from 'vitest';
import { type HttpRequest, installDevice } from '@/device';
import { fakeDevice, fakeReply } from '@/device/fake-device';
import { adoptLexicon, backendSeed } from '@/foundation';
import { ANN, FRAME, GRANT, MAPS } from '@/state/session/session.rig';

let root: typeof import('./read-deps');
const sent: HttpRequest[] = [];

beforeAll(async () => {
  const send = async (request: HttpRequest) => {
    sent.push(request);
    return fakeReply(401);
  };
  const config = { SITE_URL: 'https://Tv.test/watch/', APP_DISPLAY_NAME: 'Shore' };
  installDevice(fakeDevice({ config, send, bestLanguage: () => 'pt-BR' }));
  // The services are built over the device that is there when the module loads.
  root = await import('./read-deps');
});

test('the service stands at "backend." before the host of the site', () => {
  const cases = {
    'https://Tv.test/watch/': 'backend.Tv.test',
    'HTTP://tv.test': 'backend.tv.test',
    'tv.test///': 'backend.tv.test',
    '': '',
  };
  for (const [site, seed] of Object.entries(cases)) expect(backendSeed(site)).toBe(seed);
});

test('the interface starts in the language that suits the device best', () => {
  expect(root.i18n.language).toBe('pt');
});

test('a refused renewal closes the pass and leaves nothing of it in the cache', async () => {
  const deps = root.readDeps();
  expect(root.readDeps()).toBe(deps);
  adoptLexicon(MAPS);
  await deps.storage.signin.keep(ANN);
  deps.session.openPass(FRAME, GRANT);
  deps.queryClient.setQueryData(['films'], ['Seven']);
  await expect(deps.client.pushItem({ route: 'films' })).rejects.toThrow();
  expect(deps.session.snapshot()).toMatchObject({ pass: null, passRefused: true });
  expect(deps.queryClient.getQueryCache().getAll()).toEqual([]);
  expect(sent[0]?.headers).toMatchObject({ 'X-APP-VERSION': '1.0.0' });
});

import { afterAll, beforeAll, expect, test } from 'vitest';
import { fakeStore } from '@/device/fake-device';
import { adoptLexicon, type CallerCard, HostBook, WireAgent } from '@/foundation';
import { DemoClient } from '../../../demo/client.fixture';
import { HOSTS } from '../../../demo/hosts';
import wireNames from '../../../demo/wire-names.json';
import { RoamPrefsStore } from './roam-store';
import { roamRemote } from './roam-wire';

let service: DemoClient;
beforeAll(async () => {
  service = await DemoClient.start();
  await service.signIn();
  adoptLexicon(wireNames);
});
afterAll(() => service.stop());

async function television(uid: string) {
  const agent = new WireAgent({
    hostBook: new HostBook(HOSTS.api),
    caller: () => ({ authHeader: service.bearer, viewer: 1 }) as CallerCard,
    line: {
      ship: async ({ method, url, headers, body }) => {
        const reply = await service.raw(url.replace('https://', '/~'), { method, headers, body });
        return {
          ok: reply.ok,
          status: reply.status,
          header: (name) => reply.headers.get(name),
          text: () => reply.text(),
          json: () => reply.json(),
        };
      },
    },
  });
  const shelf = fakeStore();
  const store = new RoamPrefsStore(() => shelf);
  store.setDevice(uid);
  await store.open('demo');
  store.pickViewer(1);
  store.link(roamRemote(agent));
  expect(await store.sync()).toBe('ok');
  return store;
}

test('two televisions share what a viewer chose, and a clash is settled on one for both', async () => {
  const bedroom = await television('bedroom');
  const kitchen = await television('kitchen');
  bedroom.patchViewer({ hubPage: 'zvu21ay2qk', scriptSize: 24, seekStepSec: 30 });
  expect(await bedroom.sync()).toBe('ok');
  kitchen.patchViewer({ timeFormat: '12h', seekStepSec: 5 });
  expect(await kitchen.sync()).toBe('clash');
  expect(kitchen.clashes()).toMatchObject([{ field: 'seekStepSec', slot: '1', mine: 5, theirs: 30 }]);
  expect(await kitchen.resolveClashes({ 'viewers/1/seekStepSec': 'mine' })).toBe('ok');
  expect(await bedroom.sync()).toBe('ok');
  const shared = { hubPage: 'zvu21ay2qk', timeFormat: '12h', seekStepSec: 5 };
  expect(bedroom.viewer()).toMatchObject({ ...shared, scriptSize: 24 });
  expect(kitchen.viewer()).toMatchObject({ ...shared, scriptSize: 18 });
});

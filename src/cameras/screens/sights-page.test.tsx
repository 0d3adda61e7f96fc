import { useEffect } from 'react';
import { expect, test, vi } from 'vitest';
import { installDevice, type NativeVideoProps } from '@/device';
import { fakeDevice, fakeReply } from '@/device/fake-device';
import { pageBench } from '@/features/reels/screens/bench.fixture';
import { titleService } from '@/features/reels/service.fixture';
import { adoptTranslations, bootI18n } from '@/foundation';
import { FrontScope } from '@/kit';
import { drawn, mount, pause } from '../../../browser/react-native/testing';
import texts from '../../../demo/texts/cameras.json';
import { replaceSightLedger } from '../ledger.fixture';
import { SightsPage } from './sights-page';

/** The pictures that were begun, by the camera's name. */
const begun: string[] = [];
const surfaces = new Map<string, NativeVideoProps>();

function Native(props: NativeVideoProps) {
  const name = props.source.uri.replace('https://cameras.test/', '');
  useEffect(() => void surfaces.set(name, props));
  useEffect(() => void begun.push(name), [name]);
  return null;
}

let answer = 503;
installDevice(fakeDevice({ video: { Native, Vlc: null }, send: async () => fakeReply(answer) }));
bootI18n('en');
adoptTranslations({ en: texts });

test('the wall is silent, leaves sleepers alone, and a camera that was away gets a new picture', async () => {
  const camera = (id: string, settings: object) => ({ id, name: id, url: `https://cameras.test/${id}`, settings });
  replaceSightLedger(
    [camera('door', { audio: true }), camera('nursery', { sleep: true }), camera('attic', { engine: 'native' })],
    [],
  );
  const { around } = pageBench(titleService({}));
  const wall = (front: boolean) =>
    mount(
      around(
        <FrontScope front={front}>
          <SightsPage onOpen={() => {}} onCreate={() => {}} />
        </FrontScope>,
      ),
    );
  const begins = async (...names: string[]) => {
    await vi.waitFor(() => expect(begun).toEqual(names));
    begun.length = 0;
  };
  const fail = async () => {
    surfaces.get('attic')?.onError?.({ error: { errorCode: '22001' } });
    await drawn();
  };
  await wall(true);
  await begins('door', 'attic');
  expect([...surfaces.values()].map(({ muted }) => muted)).toEqual([true, true]);

  await fail();
  await pause(60_000);
  await begins();
  answer = 200;
  await pause(60_000);
  await begins('attic');

  await fail();
  await wall(false);
  await wall(true);
  await begins('attic');
});

import { mount } from '@browser/react-native/testing';
import { expect, test, vi } from 'vitest';
import { installDevice, type NativeVideoProps } from '@/device';
import { fakeDevice } from '@/device/fake-device';
import { pageBench } from '@/features/reels/screens/bench.rig';
import { stationService } from '@/features/stations/service.rig';
import { stationShowing } from '@/features/stations/showings';
import { ROUTE } from '@/features/stations/wire';
import { adoptLexicon, bootI18n, personaFromEnv } from '@/foundation';
import { PaletteProvider } from '@/kit';
import { type Deps, DepsProvider } from '@/state';
import { LoungeProjectorSlot } from './player-slot';

let engine: NativeVideoProps | null = null;
function Native(props: NativeVideoProps) {
  engine = props;
  return null;
}

test('a channel that comes without its programme plays with what is on there now, in white for a light brand too', async () => {
  bootI18n('en');
  installDevice(fakeDevice({ video: { Native, Vlc: null } }));
  const at = (minutes: number) => new Date(Date.now() + minutes * 60_000).toISOString();
  const service = stationService({
    'GET listingsByIds/7': [{ id: '7', full: [{ title: 'Evening news', start: at(-30), stop: at(30) }] }],
    'GET link/7': { link: 'https://tv.test/7.m3u8' },
  });
  adoptLexicon({ endpoints: { [ROUTE.listingsByIds]: 'listingsByIds', ze86j647iv: 'link' } });
  const { around, cache } = pageBench(service);
  const deps = { client: service.agent, session: service.session, queryClient: cache, brand: personaFromEnv({}) };
  const place = await mount(
    around(
      <DepsProvider services={deps as Deps}>
        <PaletteProvider colors={personaFromEnv({ COLOR_BACKGROUND: '#fff' }).colors} isTV>
          <LoungeProjectorSlot
            showing={stationShowing({ id: '7', name: 'Seven' })}
            backGuard={{ current: null }}
            onClose={() => {}}
            onShowing={() => {}}
          />
        </PaletteProvider>
      </DepsProvider>,
    ),
  );
  await vi.waitFor(() => expect(engine?.source.uri).toBe('https://tv.test/7.m3u8'));
  engine?.onLoad?.({ currentTime: 0, duration: 0 });
  engine?.onReadyForDisplay?.();
  engine?.onProgress?.({ currentTime: 1, seekableDuration: 60, playableDuration: 20 });
  const titles = () => [...place.querySelectorAll('*')].filter(({ textContent }) => textContent === 'Evening news');
  await vi.waitFor(() => expect(titles()).not.toEqual([]));
  expect(getComputedStyle(titles().at(-1) as Element).color).toBe('rgb(255, 255, 255)');
});

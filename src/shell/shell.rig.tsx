import type { ReactNode } from 'react';
import { SafeAreaProvider } from 'react-native-safe-area-context';
import { installDevice } from '@/device';
import { fakeDevice } from '@/device/fake-device';
import { FixedRemoteSetup, NoopFaultNotifier, personaFromEnv } from '@/foundation';
import { PaletteProvider } from '@/kit';
import { createQueryAgent, type Deps, DepsProvider, QueryClientProvider } from '@/state';
import { sessionKit } from '@/state/session/session.rig';

const brand = personaFromEnv({ SITE_URL: 'https://site.test/', APP_DISPLAY_NAME: 'Shore' });

/** The services over a scripted service; answers go by the last piece of an address. */
export function scriptedServices(answers: Record<string, unknown> = {}, isTV = true) {
  installDevice(fakeDevice());
  const script = sessionKit(answers);
  const { kit, ledger, vault } = script;
  const deps: Deps = {
    client: kit.agent,
    session: ledger,
    storage: vault,
    queryClient: createQueryAgent(),
    reporter: new NoopFaultNotifier(),
    config: new FixedRemoteSetup(),
    brand,
  };
  const around = (page: ReactNode) => (
    <DepsProvider services={deps}>
      <QueryClientProvider client={deps.queryClient}>
        <PaletteProvider colors={brand.tvColors} isTV={isTV}>
          <SafeAreaProvider style={{ flex: 1 }}>{page}</SafeAreaProvider>
        </PaletteProvider>
      </QueryClientProvider>
    </DepsProvider>
  );
  return { ...script, deps, around };
}

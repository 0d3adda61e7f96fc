import type { ReactNode } from 'react';
import { SafeAreaProvider } from 'react-native-safe-area-context';
import { device, installDevice } from '@/device';
import type { titleService } from '@/features/reels/service.rig';
import { NoopFaultNotifier, personaFromEnv } from '@/foundation';
import { ApproveModalHost, PaletteProvider } from '@/kit';
import { createQueryAgent, type Deps, DepsProvider, QueryClientProvider } from '@/state';

const brand = personaFromEnv({});
const SCREEN = {
  frame: { x: 0, y: 0, width: 390, height: 844 },
  insets: { top: 0, right: 0, bottom: 0, left: 0 },
};

/** What stands around a page of the phone, over a scripted service. */
export function phoneBench<Service extends Pick<ReturnType<typeof titleService>, 'agent' | 'session'>>(
  service: Service,
) {
  installDevice({ ...device(), isTelevision: () => false });
  const cache = createQueryAgent();
  const services: Partial<Deps> = {
    client: service.agent,
    session: service.session,
    queryClient: cache,
    reporter: new NoopFaultNotifier(),
    brand,
  };
  const around = (page: ReactNode) => (
    <SafeAreaProvider initialMetrics={SCREEN}>
      <DepsProvider services={services as Deps}>
        <QueryClientProvider client={cache}>
          <PaletteProvider colors={brand.colors} isTV={false}>
            {page}
            <ApproveModalHost />
          </PaletteProvider>
        </QueryClientProvider>
      </DepsProvider>
    </SafeAreaProvider>
  );
  return { ...service, cache, around };
}

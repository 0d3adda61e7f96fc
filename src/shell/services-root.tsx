import { type ReactNode, Suspense } from 'react';
import { SafeAreaProvider } from 'react-native-safe-area-context';
import { UiLocaleSync } from '@/features/account/ui-locale';
import { getAppPersona } from '@/foundation';
import { PaletteProvider, Spinner } from '@/kit';
import { DepsProvider, QueryClientProvider } from '@/state';
import { PageBoundary } from './page-boundary';
import { readDeps } from './read-deps';

const { colors, tvColors } = getAppPersona();
const services = readDeps();

/** Everything that all screens share. */
export function ServicesRoot({ isTV, children }: { isTV: boolean; children: ReactNode }) {
  const shown = isTV ? tvColors : colors;
  return (
    <DepsProvider services={services}>
      <QueryClientProvider client={services.queryClient}>
        <PaletteProvider colors={shown} isTV={isTV}>
          <SafeAreaProvider style={{ flex: 1, backgroundColor: shown.background }}>
            <UiLocaleSync />
            <PageBoundary>
              <Suspense fallback={<Spinner />}>{children}</Suspense>
            </PageBoundary>
          </SafeAreaProvider>
        </PaletteProvider>
      </QueryClientProvider>
    </DepsProvider>
  );
}

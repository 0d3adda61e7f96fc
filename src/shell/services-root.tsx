import { type ReactNode, Suspense, useEffect } from 'react';
import { SafeAreaProvider } from 'react-native-safe-area-context';
import { UiLocaleSync } from '@/features/account/ui-locale';
import { getAppPersona } from '@/foundation';
import { PaletteProvider, Spinner } from '@/kit';
import { DepsProvider, QueryClientProvider } from '@/state';
import { warmAllPages } from './late-page';
import { PageBoundary } from './page-boundary';
import { readDeps } from './read-deps';

const { colors, tvColors } = getAppPersona();
const services = readDeps();

/** The likeliest pages are there by then, and the viewer has seen the first ones. */
const WARM_ALL_MS = 10_000;

/** Everything that all screens share. */
export function ServicesRoot({ isTV, children }: { isTV: boolean; children: ReactNode }) {
  const shown = isTV ? tvColors : colors;
  useEffect(() => {
    const timer = setTimeout(warmAllPages, WARM_ALL_MS);
    return () => clearTimeout(timer);
  }, []);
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

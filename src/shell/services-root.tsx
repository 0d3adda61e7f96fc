import { type ReactNode, Suspense } from 'react';
import { SafeAreaProvider } from 'react-native-safe-area-context';
import { UiLocaleSync } from '@/features/account/ui-locale';
import { getAppPersona, maskFault } from '@/foundation';
import { FaultBoundary, PaletteProvider, Spinner } from '@/kit';
import { DepsProvider, QueryClientProvider } from '@/state';
import { readDeps } from './read-deps';

const STACK_CHARACTERS = 800;

const { colors, tvColors } = getAppPersona();
const services = readDeps();

function reportDrawingFault(error: unknown, componentStack: string): void {
  services.reporter.log(`drawing failed: ${componentStack.slice(0, STACK_CHARACTERS)}`);
  services.reporter.recordError(maskFault(error), { name: 'ui-tree' });
}

/** Everything that all screens share. */
export function ServicesRoot({ isTV, children }: { isTV: boolean; children: ReactNode }) {
  const shown = isTV ? tvColors : colors;
  return (
    <DepsProvider services={services}>
      <QueryClientProvider client={services.queryClient}>
        <PaletteProvider colors={shown} isTV={isTV}>
          <SafeAreaProvider style={{ flex: 1, backgroundColor: shown.background }}>
            <UiLocaleSync />
            <FaultBoundary onError={reportDrawingFault}>
              <Suspense fallback={<Spinner />}>{children}</Suspense>
            </FaultBoundary>
          </SafeAreaProvider>
        </PaletteProvider>
      </QueryClientProvider>
    </DepsProvider>
  );
}

import type { ReactNode } from 'react';
import { personaFromEnv } from '@/foundation';
import { PaletteProvider } from '@/kit/palette/palette';

export const { colors } = personaFromEnv({});

/** For tests: what a television draws, in the colours of a plain brand. */
export function TVPage({ children }: { children?: ReactNode }) {
  return (
    <PaletteProvider colors={colors} isTV>
      {children}
    </PaletteProvider>
  );
}

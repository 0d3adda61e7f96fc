import type { ReactNode } from 'react';
import type { SerialStashCoordinator } from './coordinator';
import { StashGradeProvider } from './grade-prompt';
import { StashesProvider } from './stashes';

/** What stands above every page with a download button. */
export function StashBench({ copier, children }: { copier: SerialStashCoordinator; children: ReactNode }) {
  return (
    <StashesProvider manager={copier}>
      <StashGradeProvider>{children}</StashGradeProvider>
    </StashesProvider>
  );
}

import type { ReactNode } from 'react';
import { useTexts } from '@/foundation';
import { Page } from '@/kit';
import { useBackPress } from '@/phone/kit/back-press';
import { PageHead } from './page-head';

const ALL_EDGES = ['top', 'bottom', 'left', 'right'] as const;

/** A page to which a line of the settings leads. */
export function DoorPage({ title, onBack, children }: { title: string; onBack: () => void; children: ReactNode }) {
  const t = useTexts();
  useBackPress(() => {
    onBack();
    return true;
  });
  return (
    <Page edges={ALL_EDGES}>
      <PageHead title={t(title)} onBack={onBack} />
      {children}
    </Page>
  );
}

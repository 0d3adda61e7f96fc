import type { ReactNode } from 'react';
import { useTexts } from '@/foundation';
import { useBackPress } from '@/phone/kit/back-press';
import { LayerFrame } from '@/phone/kit/layer-frame';
import { PageHead } from './page-head';

/** A page to which a line of the settings leads. */
export function DoorPage({ title, onBack, children }: { title: string; onBack: () => void; children: ReactNode }) {
  const t = useTexts();
  useBackPress(() => {
    onBack();
    return true;
  });
  return (
    <LayerFrame>
      <PageHead title={t(title)} onBack={onBack} />
      {children}
    </LayerFrame>
  );
}

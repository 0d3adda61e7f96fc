import { Suspense } from 'react';
import type { SnagPanelProps } from '@/features/diagnostics/reports/snag.types';
import { Late, latePage } from '../late-page';
import { LayerBoundary } from '../page-boundary';

const snagPanel = latePage(() => import('@/features/diagnostics/reports/screens/snag-panel'));

/** Loaded with the first report. The boundary keeps the player on the screen meanwhile, and focus on its key. */
export const LoungeSnagSlot = (props: SnagPanelProps) => (
  <LayerBoundary onFall={props.onClose}>
    <Suspense fallback={null}>
      <Late page={snagPanel} {...props} />
    </Suspense>
  </LayerBoundary>
);

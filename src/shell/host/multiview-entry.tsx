import { Suspense } from 'react';
import { Late, latePage } from '../late-page';

const multiviewEntry = latePage(() => import('@/features/multiview/screens/live-entry-button'));

/** The button that opens multiview. The other controls of the live channels don't wait for its file. */
export const drawMultiviewEntry = () => (
  <Suspense fallback={null}>
    <Late page={multiviewEntry} />
  </Suspense>
);

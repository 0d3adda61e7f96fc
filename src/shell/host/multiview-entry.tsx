import { Suspense } from 'react';
import { Late, latePage } from '../late-page';

const multiviewEntry = latePage(() => import('@/features/multiview/screens/live-entry-button'));

/** Among the controls of the live channels. They are there at once, and it joins them. */
export const drawMultiviewEntry = () => (
  <Suspense fallback={null}>
    <Late page={multiviewEntry} />
  </Suspense>
);

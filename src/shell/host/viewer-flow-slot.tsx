import { Suspense } from 'react';
import type { ViewerFlowProps } from '@/features/viewers/screens/viewer-flow';
import { LoungeLoading } from '@/lounge';
import { Late, latePage } from '../late-page';

export const viewerFlow = latePage(() => import('@/features/viewers/screens/viewer-flow'));

export const drawViewerFlow = (props: ViewerFlowProps) => (
  <Suspense fallback={props.framed ? null : <LoungeLoading />}>
    <Late page={viewerFlow} {...props} />
  </Suspense>
);

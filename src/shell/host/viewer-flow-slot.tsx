import { Suspense } from 'react';
import type { ViewerFlowProps } from '@/features/viewers/screens/viewer-flow';
import { faultCopy } from '@/foundation';
import { raiseAlert } from '@/kit';
import { LoungeLoading } from '@/lounge';
import { Late, latePage } from '../late-page';
import { LayerBoundary, PageBoundary } from '../page-boundary';
import { LoadingWindow } from './loading-window';

export const viewerFlow = latePage(() => import('@/features/viewers/screens/viewer-flow'));

/** "Who is watching?", over the pages when it is framed, else in their place. */
export function drawViewerFlow(props: ViewerFlowProps) {
  const exit = () => props.onExit?.();
  const flow = (
    <Suspense fallback={props.framed ? <LoadingWindow onBack={exit} /> : <LoungeLoading />}>
      <Late page={viewerFlow} {...props} />
    </Suspense>
  );
  if (!props.framed) return <PageBoundary>{flow}</PageBoundary>;
  const giveUp = () => {
    exit();
    raiseAlert(faultCopy(null));
  };
  return <LayerBoundary onFall={giveUp}>{flow}</LayerBoundary>;
}

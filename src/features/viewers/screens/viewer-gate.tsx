import type { ReactNode } from 'react';
import { useTexts } from '@/foundation';
import { GlyphButton, NO_EDGES, Page, requestApprove } from '@/kit';
import { LoungeLoading } from '@/lounge';
import { useChooseViewer, useViewerRestore } from '../choice';
import { VIEWER_COPY } from '../copy';
import type { ViewerFlowProps } from './viewer-flow';

interface ViewerGateProps {
  onChosen: (number: number) => void;
  onSignout: () => void;
  /** Draws the flow, which loads when somebody has to be asked. */
  drawFlow: (props: ViewerFlowProps) => ReactNode;
}

/** Stands before everything else until it is known who is watching. */
export function ViewerGatePage({ onChosen, onSignout, drawFlow }: ViewerGateProps) {
  const t = useTexts();
  const restoring = useViewerRestore(onChosen);
  const choose = useChooseViewer(onChosen);
  if (restoring) {
    return (
      <Page edges={NO_EDGES}>
        <LoungeLoading />
      </Page>
    );
  }
  const signOut = t(VIEWER_COPY.signOut);
  const askSignout = () =>
    requestApprove({
      title: t(VIEWER_COPY.signOutTitle),
      approveLabel: signOut,
      destructive: true,
      onApprove: onSignout,
    });
  return drawFlow({
    autoChooseSingle: true,
    corner: <GlyphButton icon="logout" accessibilityLabel={signOut} onPress={askSignout} />,
    onChosen: choose,
  });
}

import { Suspense } from 'react';
import { signoutAsk } from '@/features/account/settings/groups';
import { useChooseViewer, useViewerRestore } from '@/features/viewers/choice';
import { VIEWER_COPY } from '@/features/viewers/copy';
import { useTexts } from '@/foundation';
import { GlyphButton, requestApprove, Spinner } from '@/kit';
import { LayerFrame } from '@/phone/kit/layer-frame';
import { Late, latePage } from '@/shell/late-page';

const desk = latePage(() => import('./viewer-desk'));

interface ViewerGateProps {
  /** Has to stay the same between draws, or restoring begins again. */
  onChosen: (number: number) => void;
  onSignout: () => void;
}

/** Stands before everything else until it is known who is watching. */
export function ViewerGate({ onChosen, onSignout }: ViewerGateProps) {
  const t = useTexts();
  const restoring = useViewerRestore(onChosen);
  const choose = useChooseViewer(onChosen);
  const wait = (
    <LayerFrame>
      <Spinner />
    </LayerFrame>
  );
  if (restoring) return wait;
  return (
    <Suspense fallback={wait}>
      <Late
        page={desk}
        autoChooseSingle
        corner={
          <GlyphButton
            icon="logout"
            accessibilityLabel={t(VIEWER_COPY.signOut)}
            onPress={() => requestApprove(signoutAsk(t, onSignout))}
          />
        }
        onChosen={choose}
      />
    </Suspense>
  );
}

import { useChooseViewer, useViewerRestore } from '@/features/viewers/choice';
import { useViewers } from '@/features/viewers/queries';
import { Button, Page, Spinner } from '@/kit';

interface ViewerGateProps {
  onChosen: (number: number) => void;
  onSignout: () => void;
}

/** Stands before everything else until it is known who is watching. */
export function ViewerGate({ onChosen }: ViewerGateProps) {
  const restoring = useViewerRestore(onChosen);
  const choose = useChooseViewer(onChosen);
  const { data } = useViewers();
  if (restoring || !data) return <Spinner />;
  return (
    <Page edges={['top', 'bottom', 'left', 'right']}>
      {data.map((viewer) => (
        <Button key={viewer.number} title={viewer.name} onPress={() => choose(viewer)} />
      ))}
    </Page>
  );
}

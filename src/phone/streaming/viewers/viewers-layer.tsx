import { useSwitchViewer } from '@/features/viewers/choice';
import type { DeskStart } from './desk.types';
import { ViewerDesk } from './viewer-desk';

interface ViewersLayerProps {
  start: DeskStart;
  onExit: () => void;
}

/** The same desk above the pages of the viewer who is watching. */
export default function ViewersLayer({ start, onExit }: ViewersLayerProps) {
  const switchTo = useSwitchViewer();
  return (
    <ViewerDesk
      start={start}
      onExit={onExit}
      onChosen={(viewer) => {
        switchTo(viewer);
        onExit();
      }}
    />
  );
}

import type { ReactNode } from 'react';
import type { Viewer } from '@/features/viewers/records.types';
import type { FoldHeaderArgs } from '@/lounge';

// What the host already asks for, while its feature is still to come. When it comes, the name leaves this file and is
// imported from where it stands; nothing else changes in the host.

const blank = (): ReactNode => null;

/** Viewers */
export const RailViewerBadge: (args: FoldHeaderArgs) => ReactNode = blank;
export const ViewerFlow: (props: {
  framed: boolean;
  visible: boolean;
  onChosen: (viewer: Viewer) => void;
  onExit: () => void;
}) => ReactNode = blank;

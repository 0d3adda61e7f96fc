import type { ReactNode } from 'react';
import type { BulletinDoor } from '@/features/account/bulletins/doors';
import type { Bulletin } from '@/features/account/bulletins/records';
import type { BulletinQueue } from '@/features/account/bulletins/state';
import type { Viewer } from '@/features/viewers/records.types';
import type { FoldHeaderArgs } from '@/lounge';

// What the host already asks for, while its feature is still to come. When it comes, the name leaves this file and is
// imported from where it stands; nothing else changes in the host.

const idle = () => {};
const blank = (): ReactNode => null;

/** Viewers */
export const RailViewerBadge: (args: FoldHeaderArgs) => ReactNode = blank;
export const ViewerFlow: (props: {
  framed: boolean;
  visible: boolean;
  onChosen: (viewer: Viewer) => void;
  onExit: () => void;
}) => ReactNode = blank;

/** Settings and the account */
export const RefitGate = ({ children }: { children: ReactNode }) => children;
export const PrefsClashLayer = blank;

/** Bulletins */
const NO_BULLETINS: BulletinQueue = { current: null, pending: false, linkUrl: null, settle: idle };
export const useBulletinQueue = () => NO_BULLETINS;
export const BulletinPanel: (props: {
  bulletin: Bulletin | null;
  linkUrl: string | null;
  onSettle: BulletinQueue['settle'];
  onDoor: (door: BulletinDoor) => void;
}) => ReactNode = blank;

/** Diagnostics */
export const useDevLogLoungeOpen = () => false;
export const DevLogLoungeLayer = blank;

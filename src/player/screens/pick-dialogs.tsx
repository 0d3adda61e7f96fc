import type { PickControls } from '../engine/tracks/picks.types';
import type { Doze } from '../engine/visit';
import type { SettingKind } from './control-row';

export interface PickDialogsProps {
  picks: PickControls;
  /** The dialog that is open. */
  open: SettingKind | null;
  onClose: () => void;
  doze: Doze;
  onDoze: (key: string) => void;
}

export function PickDialogs(_props: PickDialogsProps) {
  return null;
}

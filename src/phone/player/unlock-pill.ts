import { useEffect, useMemo, useState } from 'react';
import { IdleHide } from '@/player/controls/idle-hide';
import { useCell } from '@/player/engine/cell';

/** After the last touch of a locked screen the way to unlock it stays this long. */
export const UNLOCK_SHOW_MS = 3000;

interface UnlockPill {
  shown: boolean;
  reveal: () => void;
  dismiss: () => void;
}

export function useUnlockPill(): UnlockPill {
  const [pill] = useState(() => new IdleHide(UNLOCK_SHOW_MS, { shown: false, held: false }));
  useEffect(() => () => pill.stop(), [pill]);
  const shown = useCell(pill.shown);
  const acts = useMemo(() => ({ reveal: () => pill.wake(), dismiss: () => pill.hide() }), [pill]);
  return { shown, ...acts };
}

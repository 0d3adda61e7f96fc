import { useMemo, useState } from 'react';
import { overlayTime } from '@/player/controls/shown-time';
import { type Cell, makeCell } from '@/player/engine/cell';
import type { PlayTime } from '@/player/engine/playback.types';
import { type Sweep, type SweepPlayer, useSweep } from '@/player/engine/sweep';

export interface HoldSweep extends Sweep {
  sweeping: Cell<boolean>;
  /** The playback's time, with the place that is searched for as its position. */
  shown: PlayTime;
}

/** Searches while a step key is held. */
export function useHoldSweep(player: SweepPlayer, hooks: { onBeat: () => void; cancelBurst: () => void }): HoldSweep {
  const [cells] = useState(() => {
    const preview = makeCell<number | null>(null);
    const sweeping = makeCell(false);
    const show = (sec: number | null) => {
      preview.set(sec);
      sweeping.set(sec !== null);
    };
    return { preview, sweeping, show };
  });
  const sweep = useSweep(player, { ...hooks, onPreview: cells.show });
  const shown = useMemo(() => overlayTime(player.time, cells.preview), [player.time, cells]);
  return useMemo(() => ({ ...sweep, sweeping: cells.sweeping, shown }), [sweep, cells, shown]);
}

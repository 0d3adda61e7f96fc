import { useState } from 'react';
import type { SightSignalProps } from '@/player/engine/signal/sight-signal.types';
import { useStillWatch } from './still-watch';

/** A recording may take longer than a live picture: nothing is missed meanwhile. */
const STILL_MS = 30_000;

type LoadReports = Pick<SightSignalProps, 'lost' | 'startSec' | 'onFail' | 'onMoving' | 'onWatch'>;

/** A recording that can't be loaded, or goes no further, is lost until the viewer tries again; it then goes on from there. */
export function useClipLoad(playing: boolean, position: () => number) {
  const [{ take, lost, startSec }, setLoad] = useState({ take: 0, lost: false, startSec: 0 });
  const lose = () => setLoad((now) => ({ ...now, lost: true }));
  const watch = useStillWatch(STILL_MS, playing && !lost, take, lose);
  const onMoving = (at: number) => void watch.moved(at);
  const reports: LoadReports = { lost, startSec, onFail: lose, onMoving, onWatch: watch.hears };
  return {
    /** A new number makes a new surface. */
    take,
    lost,
    reports,
    retry: () => setLoad({ take: take + 1, lost: false, startSec: position() }),
  };
}

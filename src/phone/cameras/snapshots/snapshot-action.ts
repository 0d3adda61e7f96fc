import { type RefObject, useEffect, useRef, useState } from 'react';
import { sightStill, sightsOwner } from '@/cameras/ledger';
import { snapshotIndex } from '@/cameras/snapshots';
import { useLatest } from '@/foundation';
import type { SightHandle } from '@/player/engine/signal/sight-signal.types';

/** How long the outcome of a snapshot is told. */
const SNAPSHOT_NOTICE_MS = 2500;

export type SnapshotStatus = 'idle' | 'busy' | 'saved' | 'failed';

/** The camera may have gone while its picture was taken; its file then goes too. */
async function takeSnapshot(signal: SightHandle | null, cameraId: string): Promise<boolean> {
  const path = await signal?.snapshot().catch(() => null);
  if (!path) return false;
  await snapshotIndex.refresh();
  const known = sightStill().cameras.map(({ id }) => id);
  return snapshotIndex.addIfKnown({ cameraId, member: sightsOwner() ?? undefined, path }, known) !== null;
}

/** Keeps a still of what a surface plays. A picture that is under way when the page closes is kept all the same. */
export function useSnapshotAction(signal: RefObject<SightHandle | null>, cameraId: string) {
  const [status, setStatus] = useState<SnapshotStatus>('idle');
  const latest = useLatest(cameraId);
  const now = useRef({ busy: false, shown: false, timer: undefined as ReturnType<typeof setTimeout> | undefined });
  useEffect(() => {
    const run = now.current;
    run.shown = true;
    return () => {
      run.shown = false;
      clearTimeout(run.timer);
    };
  }, []);

  const [take] = useState(() => async () => {
    const run = now.current;
    if (run.busy) return;
    run.busy = true;
    clearTimeout(run.timer);
    setStatus('busy');
    const saved = await takeSnapshot(signal.current, latest.current);
    run.busy = false;
    if (!run.shown) return;
    setStatus(saved ? 'saved' : 'failed');
    run.timer = setTimeout(() => setStatus('idle'), SNAPSHOT_NOTICE_MS);
  });
  return { status, take };
}

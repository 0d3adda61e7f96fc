import { useCallback, useEffect, useMemo, useRef, useState } from 'react';
import { device } from '@/device';
import { holdMedia } from '@/foundation';
import { useDeps } from '@/state';
import { CHECK_GROUP, type CheckSide, type LineCheckRun, runLineCheck } from './line-check';
import { fetchOutposts, postSoundings } from './outposts';

export type LineCheckPhase =
  | { kind: 'idle' }
  | { kind: 'running'; progress: number }
  | { kind: 'finished'; groups: readonly CheckSide[] }
  | { kind: 'unavailable' };

const IDLE: LineCheckPhase = { kind: 'idle' };
const UNAVAILABLE = { kind: 'unavailable' } as const;

/** The check that a viewer starts; it ends with its screen. */
export function useLineCheck(): { phase: LineCheckPhase; start: () => void; stop: () => void } {
  const { client } = useDeps();
  const [phase, setPhase] = useState<LineCheckPhase>(IDLE);
  const current = useRef<{ stopped: boolean } | null>(null);

  const start = useCallback(() => {
    if (current.current) return;
    const run = { stopped: false };
    current.current = run;
    setPhase({ kind: 'running', progress: 0 });
    // The background measurements wait until the check has ended.
    const release = holdMedia();
    const settle = (outcome: LineCheckRun) => {
      if (run.stopped) return;
      current.current = null;
      if (outcome.kind !== 'finished') {
        setPhase(UNAVAILABLE);
        return;
      }
      setPhase({ kind: 'finished', groups: outcome.result.groups });
      void postSoundings(client, outcome.result.soundings);
    };
    runLineCheck({
      meter: device().meter,
      fetchRoster: () => fetchOutposts(client),
      stopped: () => run.stopped,
      onProgress: (progress) => {
        if (!run.stopped) setPhase({ kind: 'running', progress });
      },
    })
      .then(settle, () => settle(UNAVAILABLE))
      .finally(release);
  }, [client]);

  const stop = useCallback(() => {
    if (!current.current) return;
    current.current.stopped = true;
    current.current = null;
    device().meter?.abort(CHECK_GROUP);
    setPhase(IDLE);
  }, []);
  useEffect(() => stop, [stop]);
  return useMemo(() => ({ phase, start, stop }), [phase, start, stop]);
}

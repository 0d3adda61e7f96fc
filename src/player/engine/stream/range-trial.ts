import { useEffect, useRef, useState } from 'react';
import { useLatest } from '@/foundation';
import type { SignalFault } from '../signal/engine-events';
import { signalHeaders } from '../signal/signal-headers';
import { linkFailure } from '../watch/signal-verdict';
import { fetchPlaylist } from './fetch-handle';

/** How long an HDR mount may go without a picture before its master is asked for again. */
const RANGE_TRIAL_MS = 15_000;

export interface RangeTrialInput {
  /** The key of what is mounted, or null. */
  mount: string | null;
  armed: boolean;
  shown: boolean;
  running: boolean;
  url: string | null;
  onReject: () => void;
}

/** Finds out whether a missing picture is the fault of HDR or of the link. */
export function useRangeTrial({ mount, armed, shown, running, url, onReject }: RangeTrialInput): {
  waiting: boolean;
  refuses: (fault: SignalFault | undefined) => boolean;
} {
  /** The mount whose master itself failed. */
  const [cleared, setCleared] = useState<string | null>(null);
  const rejected = useRef<string | null>(null);
  const waiting = armed && mount !== null && !shown && cleared !== mount;
  const latest = useLatest({ mount, waiting, onReject });

  const [acts] = useState(() => {
    const reject = (which: string) => {
      if (rejected.current === which) return;
      rejected.current = which;
      latest.current.onReject();
    };
    return {
      reject,
      refuses: (fault: SignalFault | undefined) => {
        const now = latest.current;
        if (now.mount === null) return false;
        if (rejected.current === now.mount) return true;
        if (!now.waiting || (fault && linkFailure(fault))) return false;
        reject(now.mount);
        return true;
      },
    };
  });

  useEffect(() => {
    if (!waiting || !running || !url || mount === null) return undefined;
    let stop = () => {};
    const timer = setTimeout(() => {
      let wanted = true;
      const again = fetchPlaylist(url, signalHeaders(url));
      stop = () => {
        wanted = false;
        again.cancel();
      };
      void again.result.then((playlist) => {
        if (!wanted) return;
        if (playlist) acts.reject(mount);
        else setCleared(mount);
      });
    }, RANGE_TRIAL_MS);
    return () => {
      clearTimeout(timer);
      stop();
    };
  }, [waiting, running, url, mount, acts]);

  return { waiting, refuses: acts.refuses };
}

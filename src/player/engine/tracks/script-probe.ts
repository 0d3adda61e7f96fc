import { useEffect, useState } from 'react';
import { signalHeaders } from '../signal/signal-headers';
import { probeFirstEntry } from '../stream/fetch-handle';
import type { HlsMaster } from '../stream/master';
import { scriptSample } from './captions';

/** Any other failure counts as temporary. */
const REFUSALS = [401, 403, 404];

/** The status with which the stream's server refuses this stream's captions; null while it hands them out. */
export function useScriptProbe(master: HlsMaster, language: string | null, enabled: boolean): number | null {
  const [refused, setRefused] = useState<{ address: string; status: number } | null>(null);
  const address = enabled ? scriptSample(master.subtitles, language) : null;

  useEffect(() => {
    if (!address) return undefined;
    let wanted = true;
    const probe = probeFirstEntry(address, signalHeaders(address));
    void probe.result.then((status) => {
      if (wanted && status !== null && REFUSALS.includes(status)) setRefused({ address, status });
    });
    return () => {
      wanted = false;
      probe.cancel();
    };
  }, [address]);

  return refused && refused.address === address ? refused.status : null;
}

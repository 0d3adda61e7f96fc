import { useEffect, useState } from 'react';
import { signalHeaders } from '../signal/signal-headers';
import { probeFirstEntry } from '../stream/fetch-handle';
import type { HlsMaster } from '../stream/master';
import { refuseScript, scriptRefused, scriptSample } from './captions';
import { hostOf } from './track-languages';

/** The status with which the stream's server refuses captions in the viewer's language; null while it hands them out. */
export function useScriptProbe(master: HlsMaster, language: string | null, enabled: boolean): number | null {
  const [probed, setProbed] = useState<{ address: string; status: number } | null>(null);
  const address = enabled ? scriptSample(master.subtitles, language) : null;
  const known = scriptRefused(hostOf(address), language);

  useEffect(() => {
    if (!address || known !== null) return undefined;
    let wanted = true;
    const probe = probeFirstEntry(address, signalHeaders(address));
    void probe.result.then((status) => {
      if (!wanted || status === null) return;
      refuseScript(hostOf(address), language, status);
      setProbed({ address, status });
    });
    return () => {
      wanted = false;
      probe.cancel();
    };
  }, [address, known, language]);

  return known ?? (probed && probed.address === address ? probed.status : null);
}

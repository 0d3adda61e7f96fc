import { useCallback, useEffect, useState } from 'react';
import { isUnplugged, watchReach } from '@/foundation';

/** When lost pictures are asked for again: an outage passes, a dead address stays dead. */
const RETRY_MS = [3_000, 12_000, 48_000] as const;

/** The first address that has not failed to load. */
export function photoSource(
  url: string | null | undefined,
  fallbackUrl: string | null | undefined,
  failed: readonly string[],
): string | null {
  const usable = [url, fallbackUrl].map((address) => address?.trim());
  return usable.find((address) => address && !failed.includes(address)) ?? null;
}

interface PhotoSource {
  source: string | null;
  /** It was lost before, and may be again. */
  doubtful: boolean;
  fail: () => void;
  arrive: () => void;
}

/** What a picture is loaded from. When nothing is left it begins anew, after a while or when the line is back. */
export function usePhotoSource(url: string | null | undefined, fallbackUrl?: string | null): PhotoSource {
  const [failed, setFailed] = useState<readonly string[]>([]);
  const [tries, setTries] = useState(0);
  const source = photoSource(url, fallbackUrl, failed);
  const lost = source === null && failed.length > 0;
  useEffect(() => {
    if (!lost) return undefined;
    const again = () => {
      setTries((before) => before + 1);
      setFailed([]);
    };
    const pause = RETRY_MS[tries];
    const timer = pause === undefined ? undefined : setTimeout(again, pause);
    const stop = watchReach(() => {
      if (!isUnplugged()) again();
    });
    return () => {
      clearTimeout(timer);
      stop();
    };
  }, [lost, tries]);
  const fail = useCallback(() => {
    if (source !== null) setFailed((known) => (known.includes(source) ? known : [...known, source]));
  }, [source]);
  const arrive = useCallback(() => setTries(0), []);
  return { source, doubtful: tries > 0, fail, arrive };
}

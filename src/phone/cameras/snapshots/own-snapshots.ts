import { useMemo } from 'react';
import { useSights } from '@/cameras/ledger';
import { type SightSnapshot, useSnapshots } from '@/cameras/snapshots';

/** The stills of the member's own cameras. Those of other members wait for them on this device. */
export function useOwnSnapshots(): readonly SightSnapshot[] {
  const { cameras } = useSights();
  const all = useSnapshots();
  return useMemo(() => {
    const own = new Set(cameras.map(({ id }) => id));
    return all.filter(({ cameraId }) => own.has(cameraId));
  }, [cameras, all]);
}

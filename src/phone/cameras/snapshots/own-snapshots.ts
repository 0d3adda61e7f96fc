import { useMemo } from 'react';
import { sightsOwner, useSights } from '@/cameras/ledger';
import { isStillOf, type SightSnapshot, useSnapshots } from '@/cameras/snapshots';

/** The stills of the member's own cameras. Those of other members wait for them on this device. */
export function useOwnSnapshots(): readonly SightSnapshot[] {
  const { cameras } = useSights();
  const all = useSnapshots();
  return useMemo(() => {
    const own = new Set(cameras.map(({ id }) => id));
    return all.filter((still) => own.has(still.cameraId) && isStillOf(still, sightsOwner()));
  }, [cameras, all]);
}

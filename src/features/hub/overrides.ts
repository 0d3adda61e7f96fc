import { useCallback, useEffect, useRef, useSyncExternalStore } from 'react';
import type { WireAgent } from '@/foundation';
import { useActiveViewer, useDeps, useQueryClient } from '@/state';
import { type PinTarget, pinBoard, pinSlot } from './pin-board';
import { refreshAfterPin } from './queries';
import { setPinned } from './requests';

export interface HubAccess {
  agent: WireAgent;
  viewer: number | null;
  /** A pass session is open. */
  open: boolean;
}

export interface PinControl {
  pinned: boolean;
  busy: boolean;
  flip: () => void;
}

/** How every list screen reaches the service. */
export function useHubAccess(): HubAccess {
  const { client, session } = useDeps();
  const { viewer } = useActiveViewer();
  const open = useSyncExternalStore(
    useCallback((changed: () => void) => session.admit(changed), [session]),
    () => Boolean(session.snapshot().bearer),
  );
  useEffect(() => pinBoard.followPass(session), [session]);
  return { agent: client, viewer, open };
}

function useSlot<T>(slot: string, read: () => T): T {
  return useSyncExternalStore(
    useCallback((changed: () => void) => pinBoard.watch([slot], changed), [slot]),
    read,
  );
}

/** The pinned state to show: the viewer's own latest, else the service's. */
export function usePinned(kind: PinTarget['kind'], id: string, served: boolean): boolean {
  const { viewer } = useActiveViewer();
  const slot = pinSlot(viewer, kind, id);
  const pinned = useSlot(slot, () => pinBoard.read(slot, served));
  // biome-ignore lint/correctness/useExhaustiveDependencies: every change of the slot is compared with the service's value
  useEffect(() => pinBoard.reconcile(slot, served), [slot, served, pinned]);
  return pinned;
}

export function usePinBusy(kind: PinTarget['kind'], id: string): boolean {
  const { viewer } = useActiveViewer();
  const slot = pinSlot(viewer, kind, id);
  return useSlot(slot, () => pinBoard.isBusy(slot));
}

export function usePinToggle(onFail?: (previous: boolean, target: PinTarget) => void): (target: PinTarget) => void {
  const { agent, viewer } = useHubAccess();
  const client = useQueryClient();
  const latest = useRef(onFail);
  useEffect(() => {
    latest.current = onFail;
  });
  return useCallback(
    (target: PinTarget) => {
      const send = async (next: boolean) => {
        try {
          await setPinned(agent.asViewer(viewer), target.kind, target.id, next);
        } finally {
          refreshAfterPin(client);
        }
      };
      void pinBoard.flip(pinSlot(viewer, target.kind, target.id), target.pinned, send, (previous) =>
        latest.current?.(previous, target),
      );
    },
    [agent, viewer, client],
  );
}

export function usePinControl(
  { kind, id, pinned: served }: PinTarget,
  onFail?: (previous: boolean, target: PinTarget) => void,
): PinControl {
  const pinned = usePinned(kind, id, served);
  const busy = usePinBusy(kind, id);
  const toggle = usePinToggle(onFail);
  const flip = useCallback(() => toggle({ kind, id, pinned }), [toggle, kind, id, pinned]);
  return { pinned, busy, flip };
}

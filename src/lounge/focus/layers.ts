import { useEffect, useRef, useSyncExternalStore } from 'react';
import { BackHandler } from 'react-native';
import { makeBell } from '@/foundation/bell';
import { hasOpenModal, subscribeApprove, subscribeModalHold } from '@/kit/dialogs/modal-queue';
import { useInFront } from '@/kit/pages/front-scope';

let layers = 0;
const bell = makeBell();

/** Whether anything lies above the screen that takes the remote for itself. */
export function loungeLayerUp(): boolean {
  return layers > 0;
}

export function raiseLoungeLayer(up: boolean): void {
  layers = Math.max(0, layers + (up ? 1 : -1));
  bell.ring();
}

export const subscribeLoungeLayers = bell.listen;

export function shellTakesBack(active: boolean, layerOpen: boolean, dialogBusy: boolean): boolean {
  return active && !layerOpen && !dialogBusy;
}

/** While open, one layer is counted and the back key belongs to it. */
export function useLoungeLayer(open: boolean, onBack: () => void): void {
  const latest = useRef(onBack);
  useEffect(() => {
    latest.current = onBack;
  });
  useEffect(() => {
    if (!open) return undefined;
    raiseLoungeLayer(true);
    const listener = BackHandler.addEventListener('hardwareBackPress', () => {
      latest.current();
      return true;
    });
    return () => {
      listener.remove();
      raiseLoungeLayer(false);
    };
  }, [open]);
}

/** An overlay may take focus from the moment it is open. */
export function useOverlayArmed(open = true): boolean {
  return open;
}

export function overlayUp(): boolean {
  return hasOpenModal() || loungeLayerUp();
}

export function subscribeOverlays(listener: () => void): () => void {
  const undo = [subscribeApprove(listener), subscribeModalHold(listener), subscribeLoungeLayers(listener)];
  return () => {
    for (const step of undo) step();
  };
}

export function useOverlayUp(): boolean {
  return useSyncExternalStore(subscribeOverlays, overlayUp);
}

export function frontClaims(want: boolean | undefined, inFront: boolean, overlay: boolean): boolean {
  return want === true && inFront && !overlay;
}

/** Whether a row that wishes for preferred focus may have it now. */
export function useFrontClaim(want: boolean | undefined): boolean {
  const inFront = useInFront();
  const overlay = useOverlayUp();
  return frontClaims(want, inFront, overlay);
}

import { useSyncExternalStore } from 'react';
import { AppState } from 'react-native';
import { isTelevision } from '@/device';

function watch(ring: () => void): () => void {
  const listener = AppState.addEventListener('change', ring);
  return () => listener.remove();
}

/** A television that is off or shows something else plays nothing, while a phone may play on behind other applications. */
export const isOnStandby = (): boolean => isTelevision() && AppState.currentState === 'background';

export const useStandby = (): boolean => useSyncExternalStore(watch, isOnStandby);

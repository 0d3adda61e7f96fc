import { useCallback } from 'react';
import { i18n } from '@/foundation';
import { raiseAlert, requestApprove } from '@/kit';
import type { SerialStashCoordinator } from './coordinator';
import { STASH_COPY } from './copy';
import { useStashCoordinator } from './stashes';

const LEAST_FREE_MB = 500;

type Facilities = Pick<SerialStashCoordinator, 'freeVaultMb' | 'lowBattery'>;

/** Whether there is room, and power or the viewer's word. */
export async function runStashPreflight(device: Facilities, fullText: string = STASH_COPY.freeSpace): Promise<boolean> {
  const free = await device.freeVaultMb?.();
  if (typeof free === 'number' && free < LEAST_FREE_MB) {
    raiseAlert(i18n.t(STASH_COPY.storageFull), i18n.t(fullText));
    return false;
  }
  if (!(await device.lowBattery?.())) return true;
  return new Promise((answer) => {
    requestApprove({
      title: i18n.t(STASH_COPY.lowBattery),
      message: i18n.t(STASH_COPY.mayStop),
      approveLabel: i18n.t(STASH_COPY.downloadAnyway),
      onApprove: () => answer(true),
      onCancel: () => answer(false),
    });
  });
}

export function useStashPreflight(fullText?: string): () => Promise<boolean> {
  const manager = useStashCoordinator();
  return useCallback(() => runStashPreflight(manager, fullText), [manager, fullText]);
}

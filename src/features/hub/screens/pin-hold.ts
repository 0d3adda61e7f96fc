import { useCallback } from 'react';
import { i18n, useLatest } from '@/foundation';
import { raiseAlert, requestApprove } from '@/kit';
import { PINS_COPY, pinFailureCopy } from '../copy';
import type { CatalogueCard } from '../list-records';
import { usePinToggle } from '../overrides';

type HeldCard = Pick<CatalogueCard, 'kind' | 'id' | 'title' | 'pinned'>;
/** Told while a question stands, so that "back" is left to it. */
type OnDialog = ((open: boolean) => void) | undefined;

/** Asks before something leaves a list. */
export function askRemoval(titleKey: string, name: string, remove: () => void, onDialog: OnDialog): void {
  onDialog?.(true);
  requestApprove({
    title: i18n.t(titleKey),
    message: name,
    approveLabel: i18n.t(PINS_COPY.remove),
    onApprove: () => {
      onDialog?.(false);
      remove();
    },
    onCancel: () => onDialog?.(false),
  });
}

/** Pins or unpins a card, after a question where `asks` is set, and tells when the service refused. */
export function usePinHold(onDialog?: OnDialog): (card: HeldCard, asks: boolean) => void {
  const toggle = usePinToggle((previous) => raiseAlert(i18n.t(pinFailureCopy(previous))));
  const dialog = useLatest(onDialog);
  return useCallback(
    ({ kind, id, title, pinned }, asks) => {
      const flip = () => toggle({ kind, id, pinned });
      if (asks) askRemoval(PINS_COPY.unpinTitle, title, flip, dialog.current);
      else flip();
    },
    [toggle, dialog],
  );
}

import type { ComponentProps } from 'react';
import { LoungeLoading } from '../focus/landing';
import { LoungeNotice, LoungeRetry } from '../panels/notices';
import type { RailsBlank } from './rail-reports';

type Notice = Omit<ComponentProps<typeof LoungeRetry>, 'onRetry'>;

/** In place of rails of which none has a card: a spinner, or a notice once all are empty or have failed. */
export function RailsStandIn({
  blank: { isEmpty, showError, retry },
  emptyText,
  ...notice
}: Notice & { blank: RailsBlank; emptyText: string }) {
  if (isEmpty) return <LoungeNotice muted text={emptyText} />;
  return showError ? <LoungeRetry {...notice} onRetry={retry} /> : <LoungeLoading preferred={false} />;
}

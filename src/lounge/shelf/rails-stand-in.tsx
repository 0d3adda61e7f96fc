import type { ComponentProps } from 'react';
import { LoungeLoading } from '../focus/landing';
import { LoungeRetry } from '../panels/notices';
import type { RailsBlank } from './rail-reports';

type Notice = Omit<ComponentProps<typeof LoungeRetry>, 'onRetry'>;

/** In place of rails of which none has a card: a spinner, or a notice once all have failed. */
export function RailsStandIn({ blank: { showError, retry }, ...notice }: Notice & { blank: RailsBlank }) {
  return showError ? <LoungeRetry {...notice} onRetry={retry} /> : <LoungeLoading preferred={false} />;
}

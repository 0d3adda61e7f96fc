import { useEffect } from 'react';
import { Spinner } from '@/kit';

/** The account's first viewer, until the gate can ask who is watching. */
const FIRST_VIEWER = 1;

export function ViewerGatePage({ onChosen }: { onChosen: (viewer: number) => void; onSignout?: () => void }) {
  useEffect(() => onChosen(FIRST_VIEWER), [onChosen]);
  return <Spinner />;
}

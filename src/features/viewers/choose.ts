import { useCallback } from 'react';
import { useActiveViewer } from '@/state';

export interface Viewer {
  number: number;
  name: string;
}

/** Makes the viewer the active one. */
export function useChooseViewer(): (viewer: Pick<Viewer, 'number'>) => void {
  const { setActiveViewer } = useActiveViewer();
  return useCallback(({ number }) => setActiveViewer(number), [setActiveViewer]);
}

import type { ReactNode } from 'react';
import { Page, type PageEdge } from '@/kit';

const WHOLE: readonly PageEdge[] = ['top', 'bottom', 'left', 'right'];
const BELOW_TOP: readonly PageEdge[] = ['bottom', 'left', 'right'];

/** A page above the tabs; without `top` its content begins at the very edge of the screen. */
export function LayerFrame({ children, top = true }: { children: ReactNode; top?: boolean }) {
  return <Page edges={top ? WHOLE : BELOW_TOP}>{children}</Page>;
}

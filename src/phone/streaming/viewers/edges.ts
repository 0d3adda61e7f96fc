import type { PageEdge } from '@/kit';

/** A page that fills the screen keeps clear of every side. */
export const ALL_EDGES: readonly PageEdge[] = ['top', 'bottom', 'left', 'right'];

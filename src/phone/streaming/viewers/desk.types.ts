import type { Viewer } from '@/features/viewers/records.types';

/** Where the viewers open; an editor without a viewer makes a new one. */
export type DeskStart = { page: 'chooser'; editing?: boolean } | { page: 'editor'; viewer?: Viewer };

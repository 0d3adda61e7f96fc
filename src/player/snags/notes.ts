import type { useTexts } from '@/foundation';
import { SNAG_COPY } from './copy';
import type { SnagStallState } from './snag.types';

type Translate = ReturnType<typeof useTexts>;

/** What a player says while it reports a stall by itself. */
export function stallNote(t: Translate, stall: SnagStallState): string | null {
  if (stall === 'testing') return t(SNAG_COPY.autoTesting);
  return stall === 'sending' ? t(SNAG_COPY.autoSending) : null;
}

export const reportIdText = (t: Translate, id: string | null): string | null =>
  id ? t(SNAG_COPY.reportId, { id }) : null;

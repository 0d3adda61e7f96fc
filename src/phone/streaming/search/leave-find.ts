import { OPEN_FILTERS } from '@/features/search/filters';
import type { KindFind } from '@/features/search/state';
import { useBackPress } from '@/phone/kit/back-press';

/** The back key leads out of a search before it leads out of the tab. */
export function useLeaveFind({ text, active, setText, setFilters }: KindFind): void {
  useBackPress(() => {
    if (!text && !active) return false;
    setText('');
    setFilters(OPEN_FILTERS);
    return true;
  });
}

import { useTexts } from '@/foundation';
import { liveEntryWords } from './copy';
import { useMultiviewSet } from './saved-set';

/** The way into multiview: how many channels wait there, and what it says. */
export function useLiveEntry(): { count: number; label: string } {
  const t = useTexts();
  const count = useMultiviewSet().ids.length;
  const { key, values } = liveEntryWords(count);
  return { count, label: t(key, values) };
}

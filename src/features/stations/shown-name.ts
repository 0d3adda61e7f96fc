import { useTexts } from '@/foundation';
import { TV_TEXT } from './copy';

/** A station's name, or the word for what it is. */
export function useShownName(): (station: { name: string }) => string {
  const t = useTexts();
  return ({ name }) => name.trim() || t(TV_TEXT.stationFallback);
}

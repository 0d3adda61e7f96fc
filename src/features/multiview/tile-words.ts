import { MULTIVIEW_WORDS } from './copy';
import type { TileFace } from './tile-state';

/** What a tile without a picture says, and whether it offers another try; null for one that plays or loads. */
export function faceWords(face: TileFace, canRetry: boolean): { note: string; retry: boolean } | null {
  if (face === 'loading' || face === 'playing') return null;
  return { note: MULTIVIEW_WORDS[face], retry: face === 'fault' && canRetry };
}

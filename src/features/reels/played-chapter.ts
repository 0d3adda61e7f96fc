import type { ChapterShowing } from '@/player/engine/showing.types';

type Listener = (showing: ChapterShowing) => void;

const listeners = new Set<Listener>();

/** The player shows this chapter now. */
export function tellPlayedChapter(showing: ChapterShowing): void {
  for (const listener of [...listeners]) listener(showing);
}

/**
 * Calls the listener with each chapter that the player shows, also when it goes on by itself. The series' `recent`
 * doesn't tell that: it may come from another device.
 */
export function watchPlayedChapters(listener: Listener): () => void {
  listeners.add(listener);
  return () => listeners.delete(listener);
}

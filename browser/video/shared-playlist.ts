import type { FetchedText } from '@/device';

/** An answer older than this may have changed. */
const FRESH_MS = 2000;

let last: { asked: string; reading: Promise<FetchedText | null>; endedAt: number | null } | null = null;

/** Keeps the playlist that is being read: an engine that opens its address needn't ask a second time. */
export function sharePlaylist(asked: string, reading: Promise<FetchedText | null>): void {
  const shared: typeof last = { asked, reading, endedAt: null };
  last = shared;
  void reading.then(() => {
    shared.endedAt = performance.now();
  });
}

/** The playlist of the address, once, if it is on its way or came a moment ago. */
export function takePlaylist(asked: string): Promise<FetchedText | null> | null {
  if (last?.asked !== asked) return null;
  const { reading, endedAt } = last;
  last = null;
  return endedAt === null || performance.now() - endedAt < FRESH_MS ? reading : null;
}

import { PLAYLIST_BEGINS } from '@/player/engine/stream/film-or-playlist';

/** An answer older than this may have changed. */
const FRESH_MS = 2000;

interface ReadText {
  asked: string;
  /** The address that answered. */
  url: string;
  text: string;
  at: number;
}

let last: ReadText | null = null;

/** Keeps the playlist that was read last: a player that opens it right afterwards needn't wait for it a second time. */
export function noteRead(asked: string, url: string, text: string): void {
  if (text.startsWith(PLAYLIST_BEGINS)) last = { asked, url, text, at: performance.now() };
}

/** The text of the address, once, if it was read a moment ago. */
export function takeRead(asked: string): Pick<ReadText, 'url' | 'text'> | null {
  const found = last?.asked === asked && performance.now() - last.at < FRESH_MS ? last : null;
  if (found) last = null;
  return found;
}

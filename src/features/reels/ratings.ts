import type { Rating } from './records.types';
export type ThumbKey = 'down' | 'up' | 'up-filled';

const THUMB_RATING: Readonly<Record<ThumbKey, Rating>> = { down: -1, up: 0, 'up-filled': 1 };

export function thumbOf(rating: Rating | null): ThumbKey | null {
  return (Object.keys(THUMB_RATING) as ThumbKey[]).find((key) => THUMB_RATING[key] === rating) ?? null;
}

/** Picking the current thumb clears the rating. */
export function ratingAfter(rating: Rating | null, picked: ThumbKey): Rating | null {
  return thumbOf(rating) === picked ? null : THUMB_RATING[picked];
}

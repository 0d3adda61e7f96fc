export const PINS_COPY = {
  title: 'q79s3gqv',
  unpinTitle: 'qcffyna4',
  remove: 'qaz3nlfw',
  unpinFailed: 'qh4f6szc',
  pinFailed: 'q7j0g6ds',
} as const;

/** What to say when a toggle failed, by the state from before it. */
export function pinFailureCopy(pinned: boolean): string {
  return pinned ? PINS_COPY.unpinFailed : PINS_COPY.pinFailed;
}

/** Unpinning by a long press asks first. */
export function pinShelfHold(pinned: boolean): 'approve-flip' | 'flip' {
  return pinned ? 'approve-flip' : 'flip';
}

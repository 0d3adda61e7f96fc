import { useEffect, useState } from 'react';
import { i18n } from '@/foundation';
import { raiseAlert } from '@/kit';
import { NO_HDR_COPY } from '../copy';
import type { ShowingKind } from '../showing.types';
import { isWebAddress } from '../signal/signal-headers';
import type { HlsVariant } from './master';

/** How long the first mount of a link waits for its master and for what the screen can show. */
const MASTER_HOLD_MS = 3000;

export type PictureRange = 'hdr' | 'sdr';

export function rangeable(kind: ShowingKind, link: string | null | undefined): boolean {
  return kind !== 'station' && kind !== 'trailer' && isWebAddress(link);
}

export function bothRanges(variants: readonly HlsVariant[]): boolean {
  return variants.some(({ hdr }) => hdr) && variants.some(({ hdr }) => !hdr);
}

export const rangeLock = (hdr: boolean | null): 'device' | null => (hdr === false ? 'device' : null);

export function wantedRange(facts: {
  /** The stream comes in both ranges. */
  two: boolean;
  lock: 'device' | null;
  chosen: PictureRange | null;
  auto: PictureRange | null;
}): PictureRange | null {
  if (!facts.two) return null;
  return facts.lock ? 'sdr' : (facts.chosen ?? facts.auto);
}

/** Whether a mount has to be made again for the range that is wanted now. */
export function rangeRestarts(
  mounted: PictureRange | null,
  wanted: PictureRange | null,
  { pressed, locked, framed }: { pressed: boolean; locked: boolean; framed: boolean },
): boolean {
  if (wanted === null || wanted === mounted) return false;
  return mounted !== null || pressed || (locked && !framed);
}

/** True until a link has waited its time; it never waits twice. */
export function useMasterHold(link: string | null, active: boolean): boolean {
  const [waitedFor, setWaitedFor] = useState<string | null>(null);
  useEffect(() => {
    if (!active || !link) return undefined;
    const timer = setTimeout(() => setWaitedFor(link), MASTER_HOLD_MS);
    return () => clearTimeout(timer);
  }, [active, link]);
  return active && link !== waitedFor;
}

export function alertNoHdr(): void {
  const { title, message, seen } = NO_HDR_COPY;
  raiseAlert(i18n.t(title), i18n.t(message), i18n.t(seen), { look: 'media' });
}

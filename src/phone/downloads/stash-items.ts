import type { SightClip } from '@/cameras/sights.types';
import type { StashItem, StashStatus } from './stash.types';

export const isCatalogStash = (item: StashItem): boolean => item.ref !== undefined;

export const isTerminal = (status: StashStatus): boolean =>
  status === 'completed' || status === 'failed' || status === 'canceled';

export const isPlayable = (item: StashItem): boolean => item.status === 'completed' && Boolean(item.localPath);

export const inFlight = ({ status }: StashItem): boolean => !isTerminal(status);

/** The id under which a member's recording is downloaded: those of two members may have the same. */
export const clipStashId = (member: string | null, recordingId: string): string =>
  member === null ? `capture:${recordingId}` : `capture:${encodeURIComponent(member)}:${recordingId}`;

/** A member's copy of a recording. An earlier release named no member: there the address tells whose it is. */
export function findClipStash(
  items: readonly StashItem[],
  member: string | null,
  { id, url }: Pick<SightClip, 'id' | 'url'>,
): StashItem | null {
  const own = clipStashId(member, id);
  const former = clipStashId(null, id);
  return (
    items.find((item) => item.id === own) ?? items.find((item) => item.id === former && item.sourceUrl === url) ?? null
  );
}

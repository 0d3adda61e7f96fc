import type { StashItem, StashStatus } from './stash.types';

export const isCatalogStash = (item: StashItem): boolean => item.ref !== undefined;

export const isTerminal = (status: StashStatus): boolean =>
  status === 'completed' || status === 'failed' || status === 'canceled';

export const isPlayable = (item: StashItem): boolean => item.status === 'completed' && Boolean(item.localPath);

export const inFlight = ({ status }: StashItem): boolean => !isTerminal(status);

/** The id under which a camera's recording is downloaded. */
export const clipStashId = (recordingId: string): string => `capture:${recordingId}`;

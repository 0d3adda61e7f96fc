import { clearPhotoDisk, clearPhotoMemory } from '@/kit';
import { dropQuerySnapshot, type LocalPrefsStore, type QueryClient, type roamPrefs } from '@/state';

/** A small memory of the device that clearing its data forgets. */
export interface DeviceMemory {
  forget: () => Promise<unknown>;
}

/** The preferences of all viewers of the account. Without a line they are sent later. */
export async function resetUserPrefs(
  store: Pick<typeof roamPrefs, 'viewers' | 'viewer' | 'resetToDefaults'>,
  onAudioFilter: (on: boolean, viewer: number) => void,
): Promise<void> {
  // The service filters for each viewer by itself, and would go on with it.
  for (const viewer of store.viewers())
    if (store.viewer(`${viewer}`).voiceFilter !== null) onAudioFilter(false, viewer);
  await store.resetToDefaults().catch(() => {});
}

/** What is kept on this device; the account stays signed in. Each step is made whatever becomes of the others. */
export async function clearUserData(
  local: Pick<LocalPrefsStore, 'reset'>,
  memories: readonly DeviceMemory[],
  cache: QueryClient,
): Promise<void> {
  await Promise.allSettled([
    local.reset(),
    ...memories.map((memory) => memory.forget()),
    clearPhotoMemory(),
    clearPhotoDisk(),
    cache.resetQueries(),
    dropQuerySnapshot(),
  ]);
}

import { clearPhotoDisk, clearPhotoMemory } from '@/kit';
import { dropQuerySnapshot, type LocalPrefsStore, type QueryClient, type roamPrefs } from '@/state';

/** A small memory of the device that clearing its data forgets. */
export interface DeviceMemory {
  forget: () => Promise<unknown>;
}

/** The preferences of all viewers of the account. Without a line they are sent later. */
export async function resetUserPrefs(store: Pick<typeof roamPrefs, 'resetToDefaults'>): Promise<void> {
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

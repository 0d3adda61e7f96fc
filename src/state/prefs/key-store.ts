import { device, type KeyStore } from '@/device';

/** Null, or a throw, where the device offers no storage: preferences then live in memory only. */
export type StoreAccess = () => KeyStore | null;

export const deviceStore: StoreAccess = () => device().store;

/** The stored value; undefined when there is none or it can't be read. */
export async function readJson(store: StoreAccess, key: string): Promise<unknown> {
  try {
    const text = await store()?.get(key);
    return text ? JSON.parse(text) : undefined;
  } catch {
    return undefined;
  }
}

/** Answers whether the value is stored now; undefined removes the key. */
export async function keepJson(store: StoreAccess, key: string, value: unknown): Promise<boolean> {
  try {
    const place = store();
    if (!place) return false;
    if (value === undefined) await place.remove(key);
    else await place.set(key, JSON.stringify(value));
    return true;
  } catch {
    return false;
  }
}

import { device, type KeyStore } from '@/device';
import { isRecord } from '@/foundation';
import type { PassHosts, PassMarque } from './ledger';

export interface SavedSignin {
  username: string;
  password: string;
}

/** The stored pass visit. */
export interface VisitRecord {
  hosts: PassHosts;
  username: string;
  sealKey: string | null;
  authorization: string;
  updaterToken: string | null;
  marque: PassMarque | null;
}

/** Why the last visit ended, as long as nobody has read it. */
interface RefusalRecord {
  wrongPassword: boolean;
}

interface VaultSlot<Value> {
  /** Null when nothing readable is stored; never fails. */
  read(): Promise<Value | null>;
  keep(value: Value | null): Promise<void>;
}

/** The device storage of the signed-in state, each slot read and written whole. */
export interface Vault {
  signin: VaultSlot<SavedSignin>;
  lexicon: VaultSlot<Record<string, unknown>>;
  /** The only slot whose `keep` rejects when it fails. */
  wireMaps: VaultSlot<unknown>;
  mapsRelease: VaultSlot<string>;
  passVisit: VaultSlot<Partial<VisitRecord>>;
  refusal: VaultSlot<Partial<RefusalRecord>>;
}

interface SlotForm<Value> {
  key: string;
  secret?: boolean;
  loud?: boolean;
  encode?: (value: Value) => string;
  decode?: (text: string) => Value | null;
}

type StoreOf = (secret: boolean) => KeyStore | null;

const deviceStore: StoreOf = (secret) => (secret ? device().secrets : device().store);

function deviceSlot<Value>(storeOf: StoreOf, form: SlotForm<Value>): VaultSlot<Value> {
  const { key, secret = false, loud = false, encode = JSON.stringify, decode = JSON.parse } = form;
  /** Operations take effect in the order in which they were asked. */
  let last: Promise<unknown> = Promise.resolve();
  const inTurn = <Result>(step: () => Promise<Result>): Promise<Result> => {
    const next = last.then(step, step);
    last = next.catch(() => {});
    return next;
  };
  return {
    read: () =>
      inTurn(async () => {
        try {
          const text = await storeOf(secret)?.get(key);
          return text ? decode(text) : null;
        } catch {
          // Damaged or out of reach: as if nothing were stored.
          return null;
        }
      }),
    keep: (value) =>
      inTurn(async () => {
        try {
          const store = storeOf(secret);
          if (!store) throw new Error('No storage');
          if (value == null || value === '') await store.remove(key);
          else await store.set(key, encode(value));
        } catch (error) {
          if (loud) throw error;
        }
      }),
  };
}

function readObject<Value>(text: string): Value | null {
  const value: unknown = JSON.parse(text);
  return isRecord(value) ? (value as Value) : null;
}

function readSignin(text: string): SavedSignin | null {
  const saved = readObject<SavedSignin>(text);
  return typeof saved?.username === 'string' && typeof saved.password === 'string' ? saved : null;
}

export function deviceVault(storeOf: StoreOf = deviceStore): Vault {
  return {
    signin: deviceSlot(storeOf, { key: '@tarn/auth-login', secret: true, decode: readSignin }),
    lexicon: deviceSlot(storeOf, { key: '@tarn/app-translations' }),
    wireMaps: deviceSlot(storeOf, { key: '@tarn/app-config', loud: true }),
    mapsRelease: deviceSlot<string>(storeOf, {
      key: '@tarn/app-config-version',
      encode: (text) => text,
      decode: (text) => text,
    }),
    passVisit: deviceSlot(storeOf, {
      key: '@tarn/pass-visit',
      secret: true,
      decode: readObject<Partial<VisitRecord>>,
    }),
    refusal: deviceSlot(storeOf, { key: '@tarn/refusal', decode: readObject<Partial<RefusalRecord>> }),
  };
}

export const visitVault = deviceVault();

function heapSlot<Value>(): VaultSlot<Value> {
  let kept: Value | null = null;
  return {
    read: async () => kept,
    keep: async (value) => {
      kept = value;
    },
  };
}

/** The same slots in memory. */
export function heapVault(): Vault {
  return {
    signin: heapSlot(),
    lexicon: heapSlot(),
    wireMaps: heapSlot(),
    mapsRelease: heapSlot(),
    passVisit: heapSlot(),
    refusal: heapSlot(),
  };
}

export async function quietRead<Value>(slot: VaultSlot<Value> | undefined): Promise<Value | null> {
  try {
    return (await slot?.read()) ?? null;
  } catch {
    return null;
  }
}

export async function quietKeep<Value>(slot: VaultSlot<Value> | undefined, value: Value | null): Promise<void> {
  try {
    await slot?.keep(value);
  } catch {
    // What can't be stored is fetched again at the next start.
  }
}

import type { Device, HttpReply, ListedStore } from './device';

/** A key-value store in memory that keeps the promises of the real ones. */
export function fakeStore(start: Record<string, string> = {}): ListedStore & { values: Map<string, string> } {
  const values = new Map(Object.entries(start));
  return {
    values,
    get: async (key) => values.get(key) ?? null,
    set: async (key, value) => {
      values.set(key, value);
    },
    remove: async (key) => {
      values.delete(key);
    },
    keys: async () => [...values.keys()],
  };
}

export function fakeReply(status: number, body: unknown = null, headers: Record<string, string> = {}): HttpReply {
  const text = typeof body === 'string' ? body : JSON.stringify(body);
  const named = new Map(Object.entries(headers).map(([name, value]) => [name.toLowerCase(), value]));
  return {
    ok: status >= 200 && status < 300,
    status,
    url: '',
    header: (name) => named.get(name.toLowerCase()) ?? null,
    text: async () => text,
  };
}

function systemName(code: string, inLanguage: string): string | null {
  try {
    return new Intl.DisplayNames([inLanguage], { type: 'language' }).of(code) ?? null;
  } catch {
    return null;
  }
}

/** A television that is offline and remembers nothing, until a test says otherwise. */
export function fakeDevice(own: Partial<Device> = {}): Device {
  return {
    config: {},
    isTelevision: () => true,
    facts: {
      platform: 'android',
      manufacturer: 'Acme',
      model: 'TV 1',
      brand: 'acme',
      hardware: 'acme1',
      uid: 'device-1',
      systemVersion: '12',
      apiLevel: 31,
      totalMemory: 4 * 1024 ** 3,
      usedMemory: () => null,
      heapLimit: null,
      appVersion: '1.0.0',
      buildNumber: '1',
      installer: null,
      bundleId: 'test.television',
    },
    bestLanguage: () => 'en',
    languageName: systemName,
    store: fakeStore(),
    secrets: fakeStore(),
    send: async () => {
      throw new TypeError('Network request failed');
    },
    watchNetwork: () => () => {},
    watchMemoryTrim: () => () => {},
    crash: null,
    systemLog: () => {},
    pictures: {
      View: () => null,
      preload: () => {},
      size: async () => ({ width: 0, height: 0 }),
      clearMemory: async () => {},
      clearDisk: async () => {},
    },
    QrCode: () => null,
    meter: null,
    packages: null,
    files: null,
    transfers: null,
    lowBattery: async () => false,
    share: null,
    openLink: async () => {},
    video: { Native: () => null, Vlc: null },
    ...own,
  };
}

import { device, type KeyStore } from '@/device';
import { isRecord, makeBell } from '@/foundation';

export const VIEWER_MEMORY_KEY = '@tarn/viewer-last';

/** The viewer who watched here last. */
export interface ViewerSnapshot {
  number: number;
  /** The account's user name. */
  holder: string;
  name: string;
  emblemUrl: string | null;
}

type Remembered = Pick<ViewerSnapshot, 'number' | 'name' | 'emblemUrl'>;

export const snapshotOf = ({ number, name, emblemUrl }: Remembered, holder: string): ViewerSnapshot => ({
  number,
  holder,
  name,
  emblemUrl,
});

function parseSnapshot(text: string | null | undefined): ViewerSnapshot | null {
  try {
    const stored: unknown = JSON.parse(text || 'null');
    if (!isRecord(stored)) return null;
    const { number, holder, name, emblemUrl } = stored;
    if (typeof number !== 'number' || typeof holder !== 'string') return null;
    return {
      number,
      holder,
      name: typeof name === 'string' ? name : '',
      emblemUrl: typeof emblemUrl === 'string' ? emblemUrl : null,
    };
  } catch {
    return null;
  }
}

/** A choice made while the stored record is still being read wins over it. */
export class ViewerMemory {
  readonly #storage: () => KeyStore | null;
  readonly #bell = makeBell();
  #value: ViewerSnapshot | null = null;
  #loading: Promise<void> | null = null;
  #touched = false;

  constructor(storage: () => KeyStore | null) {
    this.#storage = storage;
  }

  readonly peek = (): ViewerSnapshot | null => this.#value;

  readonly subscribe = this.#bell.listen;

  async recall(): Promise<ViewerSnapshot | null> {
    this.#loading ??= this.#load();
    await this.#loading;
    return this.#value;
  }

  async keep(snapshot: ViewerSnapshot): Promise<void> {
    this.#touched = true;
    this.#settle(snapshot);
    await this.#try((store) => store.set(VIEWER_MEMORY_KEY, JSON.stringify(snapshot)));
  }

  async drop(): Promise<void> {
    this.#touched = true;
    this.#settle(null);
    await this.#try((store) => store.remove(VIEWER_MEMORY_KEY));
  }

  async #load(): Promise<void> {
    const text = await this.#try((store) => store.get(VIEWER_MEMORY_KEY));
    if (!this.#touched) this.#settle(parseSnapshot(text));
  }

  #settle(value: ViewerSnapshot | null): void {
    this.#value = value;
    this.#bell.ring();
  }

  /** Without storage the choice holds until the application ends. */
  async #try<Result>(step: (store: KeyStore) => Promise<Result>): Promise<Result | undefined> {
    try {
      const store = this.#storage();
      return store ? await step(store) : undefined;
    } catch {
      return undefined;
    }
  }
}

export const viewerMemory = new ViewerMemory(() => device().store);

export function restorableNumber(snapshot: ViewerSnapshot | null, holder: string | null): number | null {
  return snapshot && holder && snapshot.holder === holder ? snapshot.number : null;
}

import type { ViewerSettings } from './records.types';

/** A viewer for as long as their account stays signed in. */
export interface SettingsOwner {
  /** Names the account and its sign-in; another one has another text. */
  visit: string;
  viewer: number;
}

export const sameOwner = (one: SettingsOwner | null, other: SettingsOwner | null): boolean =>
  one?.visit === other?.visit && one?.viewer === other?.viewer;

type Change = Partial<ViewerSettings>;

interface SettingsRead {
  settings: ViewerSettings | null;
  /** When the roster's copy was last updated; 0 when that isn't known. */
  at: number;
}

/** Through which the desk reads and writes. */
export interface SettingsLine {
  /** The visit that is signed in now. */
  visit(): string | null;
  read(viewer: number): Promise<SettingsRead>;
  send(viewer: number, change: Change, settings: ViewerSettings | null): Promise<unknown>;
}

interface SentChange {
  owner: SettingsOwner;
  change: Change;
  at: number;
  ok: boolean;
}

interface KnownSettings {
  settings: Change | null;
  /** Fields whose latest write failed. */
  doubt: ReadonlySet<string>;
}

/**
 * Settings are written whole, and the roster's copy of them may be older than the last writes. So all writes of the
 * process go one after another, and each lays what was sent since over that copy.
 */
export class SettingsDesk {
  readonly #now: () => number;
  #chain: Promise<void> = Promise.resolve();
  #sent: readonly SentChange[] = [];
  readonly #filterAsks = new Map<string, object>();

  constructor(now: () => number = Date.now) {
    this.#now = now;
  }

  /** Ends after this write and never fails: it answers whether the service has taken it. */
  async write(owner: SettingsOwner, change: Change, line: SettingsLine): Promise<boolean> {
    let taken = false;
    await this.#enqueue(async () => {
      taken = await this.#deliver(owner, change, line, () => true);
    });
    return taken;
  }

  /** Only the latest wish of a viewer is sent, and only when the service doesn't hold it already. */
  audioFilter(owner: SettingsOwner, on: boolean, line: SettingsLine): Promise<void> {
    const key = `${owner.visit}#${owner.viewer}`;
    const ask = {};
    this.#filterAsks.set(key, ask);
    return this.#enqueue(async () => {
      if (this.#filterAsks.get(key) !== ask) return;
      const differs = ({ settings, doubt }: KnownSettings) =>
        doubt.has('audioFilter') || (settings?.audioFilter ?? false) !== on;
      await this.#deliver(owner, { audioFilter: on }, line, differs);
    });
  }

  settled(): Promise<void> {
    return this.#chain;
  }

  #enqueue(task: () => Promise<void>): Promise<void> {
    this.#chain = this.#chain.then(task).catch(() => {});
    return this.#chain;
  }

  /** What was sent before the copy was updated is in it, and leaves the log. */
  #known(owner: SettingsOwner, { settings, at }: SettingsRead): KnownSettings {
    this.#sent = this.#sent.filter((entry) => !sameOwner(entry.owner, owner) || entry.at >= at);
    const doubt = new Set<string>();
    let known: Change | null = settings;
    for (const { owner: sender, change, ok } of this.#sent) {
      if (!sameOwner(sender, owner)) continue;
      known = { ...known, ...change };
      for (const field of Object.keys(change)) {
        if (ok) doubt.delete(field);
        else doubt.add(field);
      }
    }
    return { settings: known, doubt };
  }

  async #deliver(
    owner: SettingsOwner,
    change: Change,
    line: SettingsLine,
    test: (known: KnownSettings) => boolean,
  ): Promise<boolean> {
    // The account has signed out: its change would land in another's settings.
    if (line.visit() !== owner.visit) return false;
    const log = (ok: boolean) => {
      this.#sent = [...this.#sent, { owner, change, at: this.#now(), ok }];
    };
    let read: SettingsRead;
    try {
      read = await line.read(owner.viewer);
    } catch {
      log(false);
      return false;
    }
    const known = this.#known(owner, read);
    if (!test(known) || line.visit() !== owner.visit) return false;
    const sent = line.send(owner.viewer, change, known.settings as ViewerSettings | null);
    const taken = await sent.then(
      () => true,
      () => false,
    );
    log(taken);
    return taken;
  }
}

export const settingsDesk = new SettingsDesk();

import { makeBell } from '@/foundation';
import { type TimerPair, wallTimers } from '@/state';
import { settingsPayload } from './drafts';
import type { ViewerSettings } from './records.types';

/** From the last change to its write. */
const SAVE_MS = 600;

/** A viewer for as long as their account stays signed in. */
export interface SettingsOwner {
  /** Names the account and its sign-in; another one has another text. */
  visit: string;
  viewer: number;
}

export type KnownSettings = Partial<ViewerSettings>;
/** Worked out over the settings of the moment: another device may have changed them meanwhile. */
export type SettingsChange = (settings: KnownSettings) => KnownSettings;

interface WaitingChange {
  owner: SettingsOwner;
  change: SettingsChange;
}

/** Through which the desk reads and writes. */
export interface SettingsLine {
  /** The visit that is signed in now. */
  visit(): string | null;
  /** Asks the service. */
  read(viewer: number): Promise<ViewerSettings | null>;
  send(viewer: number, settings: KnownSettings, before: KnownSettings): Promise<unknown>;
}

const sameOwner = (one: SettingsOwner, other: SettingsOwner): boolean =>
  one.visit === other.visit && one.viewer === other.viewer;

const bodyOf = (settings: KnownSettings): string => JSON.stringify(settingsPayload(settings));

/**
 * Settings are written whole, and several devices write them. So all writes of the process go one after another, and
 * each lays only what was changed here over what the service holds then. A change shows at once, and waits here until
 * the service has taken it.
 */
export class SettingsDesk {
  readonly #timers: TimerPair;
  readonly #bell = makeBell();
  #chain = Promise.resolve();
  #waiting: readonly WaitingChange[] = [];
  #timer: unknown = null;

  constructor(timers = wallTimers) {
    this.#timers = timers;
  }

  readonly subscribe = this.#bell.listen;
  /** Another list after every change. */
  readonly waiting = (): readonly WaitingChange[] => this.#waiting;

  /** The settings as they will be once everything that waits is taken. */
  ahead(owner: SettingsOwner, settings: KnownSettings | null): KnownSettings {
    let known = settings ?? {};
    for (const one of this.#waiting) if (sameOwner(one.owner, owner)) known = { ...known, ...one.change(known) };
    return known;
  }

  /** Changes in a row are sent together. */
  change(owner: SettingsOwner, change: SettingsChange, line: SettingsLine): void {
    this.#set([...this.#waiting, { owner, change }]);
    this.#timers.clear(this.#timer);
    this.#timer = this.#timers.set(() => void this.deliver(line), SAVE_MS);
  }

  /** Sent at once, and given up when the service doesn't take it; answers whether it did. */
  async write(owner: SettingsOwner, change: SettingsChange, line: SettingsLine): Promise<boolean> {
    const own = { owner, change };
    this.#set([...this.#waiting, own]);
    await this.deliver(line);
    const taken = line.visit() === owner.visit && !this.#waiting.includes(own);
    this.#set(this.#waiting.filter((one) => one !== own));
    return taken;
  }

  /** Tries all that waits; never fails. */
  deliver(line: SettingsLine): Promise<void> {
    this.#chain = this.#chain.then(async () => {
      // An account that has signed out takes its changes along: they would land in another's settings.
      this.#set(this.#waiting.filter(({ owner }) => owner.visit === line.visit()));
      const owners = new Map(this.#waiting.map(({ owner }) => [owner.viewer, owner]));
      // What fails waits for the next try.
      for (const owner of owners.values()) await this.#deliverFor(owner, line).catch(() => {});
    });
    return this.#chain;
  }

  async #deliverFor(owner: SettingsOwner, line: SettingsLine): Promise<void> {
    const before = (await line.read(owner.viewer)) ?? {};
    if (line.visit() !== owner.visit) return;
    const sent = this.#waiting.filter((one) => sameOwner(one.owner, owner));
    const settings = this.ahead(owner, before);
    if (bodyOf(settings) !== bodyOf(before)) {
      await line.send(owner.viewer, settings, before);
      // Until the new settings are read the changes are shown from here.
      await line.read(owner.viewer).catch(() => {});
    }
    this.#set(this.#waiting.filter((one) => !sent.includes(one)));
  }

  #set(waiting: readonly WaitingChange[]): void {
    this.#waiting = waiting;
    this.#bell.ring();
  }
}

export const settingsDesk = new SettingsDesk();

import { isRecord, StatusFault } from '@/foundation';
import { createPersistedStore, SecondLook, type TimerPair, wallTimers } from '@/state';
import { settingsPayload } from './drafts';
import { NO_PICKS, type PickStep, withPick } from './pick-steps';
import type { ViewerSettings } from './records.types';

/** From the last change to its write. */
const SAVE_MS = 600;
const GONE = 404;

export interface SettingsOwner {
  /** Names the account and its service. */
  account: string;
  viewer: number;
}

export type KnownSettings = Partial<ViewerSettings>;
/** Laid over the settings of the moment in which it is sent: another device may have changed them meanwhile. */
export type SettingsChange =
  { shelves: 'reelShelves' | 'liveShelves' | 'eventShelves'; step: PickStep } | { audioFilter?: boolean };

interface WaitingStep extends SettingsOwner {
  change: SettingsChange;
}

/** Through which the desk reads and writes. */
export interface SettingsLine {
  /** The account that is signed in now. */
  account(): string | null;
  /** Asks the service. */
  read(viewer: number): Promise<ViewerSettings | null>;
  send(viewer: number, settings: KnownSettings, before: KnownSettings): Promise<unknown>;
}

const isWaiting = (value: unknown): value is WaitingStep =>
  isRecord(value) && typeof value.account === 'string' && typeof value.viewer === 'number' && isRecord(value.change);

/** What the service hasn't taken yet. It is still sent when the application was closed meanwhile. */
export const waitingSteps = createPersistedStore<readonly WaitingStep[]>({
  key: '@tarn/waiting-settings',
  initial: [],
  revive: (stored) => (Array.isArray(stored) ? stored.filter(isWaiting) : []),
  merge: (stored, current) => [...stored, ...current],
});

const ownedBy =
  ({ account, viewer }: SettingsOwner) =>
  (step: SettingsOwner): boolean =>
    step.account === account && step.viewer === viewer;

function changed(known: KnownSettings, change: SettingsChange): KnownSettings {
  if (!('shelves' in change)) return { ...known, ...change };
  return { ...known, [change.shelves]: withPick(known[change.shelves] ?? NO_PICKS, change.step) };
}

/** The settings as they will be once everything that waits is taken. */
export function settingsAhead(
  waiting: readonly WaitingStep[],
  owner: SettingsOwner,
  settings: KnownSettings | null,
): KnownSettings {
  return waiting.filter(ownedBy(owner)).reduce((known, { change }) => changed(known, change), settings ?? {});
}

const bodyOf = (settings: KnownSettings): string => JSON.stringify(settingsPayload(settings));

/**
 * Settings are written whole, and several devices write them. So all writes of the process go one after another, and
 * each lays only what was changed here over what the service holds then. A change shows at once, and waits until the
 * service has taken it.
 */
export class SettingsDesk {
  readonly #timers: TimerPair;
  readonly #look: SecondLook<readonly WaitingStep[]>;
  #chain = Promise.resolve();
  #timer: unknown = null;

  constructor(timers = wallTimers) {
    this.#timers = timers;
    this.#look = new SecondLook(timers);
  }

  /** Changes in a row are sent together. */
  change(owner: SettingsOwner, change: SettingsChange, line: SettingsLine): void {
    waitingSteps.set((steps) => [...steps, { ...owner, change }]);
    this.#timers.clear(this.#timer);
    this.#timer = this.#timers.set(() => void this.deliver(line), SAVE_MS);
  }

  /** Sent at once, and given up when the service doesn't take it; answers whether it did. */
  async write(owner: SettingsOwner, change: SettingsChange, line: SettingsLine): Promise<boolean> {
    const own = { ...owner, change };
    waitingSteps.set((steps) => [...steps, own]);
    await this.deliver(line);
    const taken = line.account() === owner.account && !waitingSteps.get().includes(own);
    waitingSteps.set((steps) => (steps.includes(own) ? steps.filter((one) => one !== own) : steps));
    return taken;
  }

  /** Tries all that waits for the account; never fails. */
  deliver(line: SettingsLine): Promise<void> {
    this.#chain = this.#chain.then(async () => {
      await waitingSteps.ready();
      const account = line.account();
      if (account === null) return;
      // Who has given way to another account doesn't come back to old changes.
      waitingSteps.set((steps) => {
        const own = steps.filter((step) => step.account === account);
        return own.length < steps.length ? own : steps;
      });
      const steps = [...this.#look.recent().flat(), ...waitingSteps.get()];
      const viewers = new Set(steps.filter((step) => step.account === account).map(({ viewer }) => viewer));
      // What fails waits for the next try.
      for (const viewer of viewers) await this.#deliverFor({ account, viewer }, line).catch(() => {});
    });
    return this.#chain;
  }

  async #deliverFor(owner: SettingsOwner, line: SettingsLine): Promise<void> {
    const held = await line.read(owner.viewer);
    if (line.account() !== owner.account) return;
    const sent = waitingSteps.get().filter(ownedBy(owner));
    // A viewer who has just been removed gets nothing again.
    const recent = held ? this.#look.recent().flat() : [];
    const before = held ?? {};
    const settings = settingsAhead([...recent, ...sent], owner, before);
    const settle = () => waitingSteps.set((steps) => steps.filter((one) => !sent.includes(one)));
    if (bodyOf(settings) !== bodyOf(before)) {
      try {
        await line.send(owner.viewer, settings, before);
      } catch (fault) {
        // Another device has removed the viewer.
        if (fault instanceof StatusFault && fault.status === GONE) settle();
        throw fault;
      }
      this.#look.after(sent, () => this.deliver(line));
      // Until the new settings are read the changes are shown from here.
      await line.read(owner.viewer).catch(() => {});
    }
    settle();
  }
}

export const settingsDesk = new SettingsDesk();

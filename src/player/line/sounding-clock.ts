import type { OutpostRoster, Sounding, SoundingOutcome } from './outposts';
import type { StopTest } from './probes';

const MINUTE_MS = 60_000;

export const CLOCK = {
  /** After a round that reached the service, the next one waits this long, also over a restart. */
  throttleMs: 55 * MINUTE_MS,
  /** Nothing is measured while the service has measurements younger than this. */
  freshMs: 360 * MINUTE_MS,
  retryMs: MINUTE_MS,
  hourMs: 60 * MINUTE_MS,
} as const;

export type WakeReason = 'start' | 'foreground' | 'hourly' | 'retry';

export interface SoundingClockDeps {
  now: () => number;
  fetchRoster: () => Promise<OutpostRoster | null>;
  /** Null when the round was cut. */
  sound: (roster: OutpostRoster, stopped: StopTest) => Promise<readonly Sounding[] | null>;
  post: (results: readonly Sounding[]) => Promise<SoundingOutcome>;
  /** Whether media is busy. */
  held: () => boolean;
  onHold: (listener: (held: boolean) => void) => () => void;
  abort: () => void;
  /** Runs the callback later. Returns the function that cancels it. */
  later: (callback: () => void, ms: number) => () => void;
  mark?: { read: () => Promise<number | null>; write: (time: number) => Promise<unknown> };
  note?: (text: string) => void;
}

interface Pending {
  roster: OutpostRoster;
  since: number;
}

/** False for a time in the future, as after the clock was set back. */
const within = (time: number | null, now: number, span: number) => time !== null && time <= now && now - time < span;

/** Decides when the service's servers are measured in the background: never while anything plays. */
export class SoundingClock {
  readonly #deps: SoundingClockDeps;
  #lastFetchAt: number | null = null;
  #lastRoundAt: number | null = null;
  #hush: { from: number; until: number } | null = null;
  #pending: Pending | null = null;
  #idleDue = false;
  #running = false;
  #asleep = false;
  #cut: (() => void) | null = null;
  #cancelRetry: (() => void) | null = null;

  constructor(deps: SoundingClockDeps) {
    this.#deps = deps;
  }

  get busy(): boolean {
    return this.#running;
  }

  async wake(reason: WakeReason): Promise<void> {
    this.#asleep = false;
    if (this.#running) return;
    if (reason === 'hourly' && within(this.#lastFetchAt, this.#deps.now(), CLOCK.throttleMs)) return;
    this.#clearRetry();
    this.#running = true;
    try {
      await this.#gate();
    } finally {
      this.#running = false;
    }
  }

  sleep(): void {
    this.#asleep = true;
    this.#clearRetry();
    this.#cut?.();
  }

  async #gate(): Promise<void> {
    const now = this.#deps.now();
    const recent = await this.#soundedRecently(now);
    if (this.#asleep) return;
    if (recent) {
      this.#pending = null;
      this.#idleDue = false;
      this.#note('sounded recently');
      return;
    }
    if (this.#hush && this.#hush.from <= now && now < this.#hush.until) {
      this.#idleDue = false;
      this.#note('numbers fresh');
      return;
    }
    this.#dropOldRoster(now);
    if (this.#deps.held()) {
      this.#waitIdle(null);
      return;
    }
    this.#idleDue = false;
    await (this.#pending ? this.#attempt(this.#pending) : this.#fetchAndSound());
  }

  async #soundedRecently(now: number): Promise<boolean> {
    if (within(this.#lastRoundAt, now, CLOCK.throttleMs)) return true;
    const mark = await this.#deps.mark?.read().catch(() => null);
    return within(mark ?? null, now, CLOCK.throttleMs);
  }

  async #fetchAndSound(): Promise<void> {
    const roster = await this.#deps.fetchRoster();
    if (!roster) {
      this.#note('no roster');
      return;
    }
    const now = this.#deps.now();
    this.#lastFetchAt = now;
    this.#hush = null;
    const { measuredAt, outposts } = roster;
    if (outposts.length === 0) {
      this.#hush = { from: now, until: now + CLOCK.throttleMs };
      this.#note('no outposts');
    } else if (measuredAt === null || now - measuredAt >= CLOCK.freshMs) {
      await this.#attempt({ roster, since: now });
    } else {
      this.#hush = { from: now, until: Math.min(measuredAt + CLOCK.freshMs, now + CLOCK.throttleMs) };
      this.#note('numbers fresh');
    }
  }

  async #attempt(pending: Pending): Promise<void> {
    if (this.#asleep) {
      this.#pending = pending;
      return;
    }
    if (this.#deps.held()) {
      this.#waitIdle(pending);
      return;
    }
    const results = await this.#sound(pending.roster);
    if (!results) {
      this.#note('round cut short');
      if (this.#asleep) this.#pending = pending;
      else this.#waitIdle(pending);
      return;
    }
    this.#pending = null;
    if (results.length === 0) return;
    const outcome = await this.#deps.post(results);
    this.#note(`posted ${results.length}: ${outcome}`);
    if (outcome === 'unsent') {
      this.#lastFetchAt = null;
      return;
    }
    this.#lastRoundAt = this.#deps.now();
    // If this can't be stored, a restart measures once more.
    this.#deps.mark?.write(this.#lastRoundAt).catch(() => {});
  }

  /** A round that ends at once when something begins to play. */
  async #sound(roster: OutpostRoster): Promise<readonly Sounding[] | null> {
    let cut = false;
    this.#cut = () => {
      if (cut) return;
      cut = true;
      this.#deps.abort();
    };
    const unsubscribe = this.#deps.onHold((held) => held && this.#cut?.());
    try {
      const results = await this.#deps.sound(roster, () => cut);
      return cut ? null : results;
    } finally {
      unsubscribe();
      this.#cut = null;
    }
  }

  #waitIdle(pending: Pending | null): void {
    if (!this.#pending && !this.#idleDue) this.#note('media busy, later');
    if (pending) this.#pending = pending;
    else this.#idleDue = true;
    this.#armRetry();
  }

  #armRetry(): void {
    if (this.#asleep || this.#cancelRetry) return;
    this.#cancelRetry = this.#deps.later(() => {
      this.#cancelRetry = null;
      this.#retry();
    }, CLOCK.retryMs);
  }

  #retry(): void {
    if (this.#running || this.#asleep) return;
    this.#dropOldRoster(this.#deps.now());
    if (!this.#pending && !this.#idleDue) return;
    if (this.#deps.held()) this.#armRetry();
    // The next wake decides anew after a round that failed outright.
    else this.wake('retry').catch(() => {});
  }

  #dropOldRoster(now: number): void {
    if (this.#pending && !within(this.#pending.since, now, CLOCK.throttleMs)) this.#pending = null;
  }

  #clearRetry(): void {
    this.#cancelRetry?.();
    this.#cancelRetry = null;
  }

  #note(text: string): void {
    this.#deps.note?.(text);
  }
}

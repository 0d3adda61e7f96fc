import { isRecent } from '@/foundation';
import type { Clock } from '../clock';

/** How long a changed wish counts as fresh, and how long a pause that nobody asked for must last to be believed. */
export const PLAY_ECHO_SETTLE_MS = 300;

/** Tells the owner when play or pause was changed outside the application. */
export class PlayEcho {
  readonly #clock: Clock;
  readonly #emit: (playing: boolean) => void;
  readonly #settleMs: number;
  #wanted: boolean;
  #askedAt = Number.NEGATIVE_INFINITY;
  /** The engine stopped by itself: at an end, or by an error. */
  #still = false;
  #cancel: (() => void) | null = null;

  constructor(clock: Clock, emit: (playing: boolean) => void, wanted: boolean, settleMs = PLAY_ECHO_SETTLE_MS) {
    this.#clock = clock;
    this.#emit = emit;
    this.#wanted = wanted;
    this.#settleMs = settleMs;
  }

  fresh(): boolean {
    return isRecent(this.#askedAt, this.#settleMs, this.#clock.now());
  }

  want(wish: boolean): void {
    if (wish === this.#wanted) return;
    this.#wanted = wish;
    this.#askedAt = this.#clock.now();
    this.#still = false;
    this.drop();
  }

  state(playing: boolean): void {
    if (playing) {
      this.#still = false;
      this.drop();
      if (!this.#wanted && !this.fresh()) this.#tell(true);
      return;
    }
    if (!this.#wanted || this.#still || this.fresh() || this.#cancel) return;
    this.#cancel = this.#clock.after(this.#settleMs, () => {
      this.#cancel = null;
      if (this.#wanted && !this.#still) this.#tell(false);
    });
  }

  /** A stop that has a reason: buffering, a seek. */
  hold(): void {
    this.drop();
  }

  quiet(): void {
    this.#still = true;
    this.drop();
  }

  drop(): void {
    this.#cancel?.();
    this.#cancel = null;
  }

  #tell(playing: boolean): void {
    this.#wanted = playing;
    this.#emit(playing);
  }
}

import { isRecent } from '../is-recent';

/** After a new sign-in that was refused. */
const FIRST_PAUSE_MS = 30_000;
const LONGEST_PAUSE_MS = 5 * 60_000;
/** Calls that go out together are refused together, and one new sign-in is the answer to them all. */
const TOGETHER_MS = 3000;

/**
 * Tells a sign-in that has ended from a service that refuses one kind of call, or all of them, however new the sign-in
 * is. The first is renewed at once, for the other a new one is made ever more seldom.
 */
export class Denials {
  /** Kinds of calls that have refused a new sign-in. */
  readonly #stubborn = new Set<string>();
  /** The sign-in that was accepted last. */
  #good: string | undefined;
  /** When a new one was made in vain, and how long none is made for the same reason. */
  #at = 0;
  #pause = 0;
  #lastInVain = 0;

  accepted(kind: string, signIn: string | undefined): void {
    // Some calls go without.
    this.#good = signIn ?? this.#good;
    if (this.#stubborn.delete(kind)) this.#pause = 0;
  }

  inVain(kind: string): void {
    this.#stubborn.add(kind);
    this.#lastInVain = Date.now();
    // Several calls have waited for the same one.
    if (this.#pausing()) return;
    this.#at = Date.now();
    this.#pause = Math.min(Math.max(2 * this.#pause, FIRST_PAUSE_MS), LONGEST_PAUSE_MS);
  }

  mayHaveEnded(kind: string, signIn: string | undefined): boolean {
    if (!this.#pausing()) return true;
    // Only the stubborn calls may have used the newest one.
    return !this.#stubborn.has(kind) && (signIn === this.#good || !isRecent(this.#lastInVain, TOGETHER_MS));
  }

  #pausing(): boolean {
    return isRecent(this.#at, this.#pause);
  }

  /** The viewer does something: nobody looks at a fault for long because of a pause that has grown. */
  readonly hope = (): void => {
    this.#pause = Math.min(this.#pause, FIRST_PAUSE_MS);
  };
}

import { restAfter, spreadOut } from '@/foundation';
import { type AppStateSource, watchAppState } from './query/app-state';
import { wallTimers } from './query/timers';

const FIRST_PAUSE_MS = 10_000;
const LONGEST_PAUSE_MS = 5 * 60_000;

export interface ResendLine {
  isOffline: () => boolean;
  /** Listens to changes of reachability. */
  admit: (listener: () => void) => () => void;
  appState: AppStateSource;
  timers?: typeof wallTimers;
}

/**
 * The one rule for what is tried again by itself. After a failure comes a pause, twice as long each time, then the next
 * try as soon as there is a line and the application is in front. A first failure for want of a line, as there is none for
 * some seconds after standby, waits for the line alone. Pauses begin anew when the viewer does something that asks for it
 * (`now`), and when the application comes to the front.
 */
export class Resend {
  readonly #attempt: () => Promise<boolean>;
  readonly #line: ResendLine;
  readonly #timers: typeof wallTimers;
  /** The last pause after a failure, in milliseconds; null as long as nothing has failed. */
  #rest: number | null = null;
  #pause: unknown = null;
  #waits = false;
  #running = false;
  #again = false;
  #leave: (() => void) | null = null;

  /** `attempt` answers whether it is done: false, or a fault, and it comes again, no sooner than the fault allows. */
  constructor(attempt: () => Promise<boolean>, line: ResendLine) {
    this.#attempt = attempt;
    this.#line = line;
    this.#timers = line.timers ?? wallTimers;
  }

  /**
   * At once, or when nobody has asked for so long: changes in a row then go together. Who leaves the application
   * meanwhile doesn't take them along. What is asked for during a try is tried after it.
   */
  now(quietMs = 0): void {
    this.#rest = null;
    this.#waits = true;
    this.#again = this.#running;
    this.#wait(quietMs);
  }

  /** Somebody else's try has failed; of its own it knows. */
  later(fault?: unknown): void {
    if (this.#running) return;
    this.#waits = true;
    if (this.#rest === null && this.#line.isOffline()) this.#rest = 0;
    else this.#rest = Math.min(2 * (this.#rest ?? 0) || FIRST_PAUSE_MS, LONGEST_PAUSE_MS);
    this.#wait(Math.max(spreadOut(this.#rest), restAfter(fault)));
  }

  /** Nothing waits any more. */
  stop(): void {
    this.#rest = null;
    this.#waits = false;
    this.#again = false;
    this.#endPause();
    this.#leave?.();
    this.#leave = null;
  }

  #wait(ms: number): void {
    this.#endPause();
    if (ms > 0) {
      this.#pause = this.#timers.set(() => {
        this.#pause = null;
        this.#look();
      }, ms);
    }
    this.#look();
  }

  #endPause(): void {
    this.#timers.clear(this.#pause);
    this.#pause = null;
  }

  #listen(): () => void {
    const { admit, appState } = this.#line;
    const turn = (state: string) => {
      const fresh = this.#rest === null && this.#pause !== null;
      if (state === 'active' || fresh) this.now();
    };
    const leave = [admit(() => this.#look()), watchAppState(appState, turn)];
    return () => {
      for (const end of leave) end();
    };
  }

  #look(): void {
    if (!this.#waits) return;
    this.#leave ??= this.#listen();
    const { isOffline, appState } = this.#line;
    const away = this.#rest !== null && (appState.currentState ?? 'active') !== 'active';
    if (this.#pause === null && !this.#running && !away && !isOffline()) void this.#run();
  }

  async #run(): Promise<void> {
    this.#running = true;
    let fault: unknown;
    const done = await this.#attempt().catch((thrown) => {
      fault = thrown;
      return false;
    });
    this.#running = false;
    // Stopped meanwhile.
    if (!this.#waits) return;
    if (this.#again) {
      this.#again = false;
      this.#look();
    } else if (done) this.stop();
    else this.later(fault);
  }
}

import { useEffect, useState, useSyncExternalStore } from 'react';
import { makeBell } from '@/foundation';
import type { HintKind } from './page-rules';

const HINT_MS = 4000;

/** Shown for a while after each key; whoever shows them listens, and the page isn't drawn for it. */
export class HintClock {
  #shown = true;
  #timer: ReturnType<typeof setTimeout> | undefined;
  readonly #bell = makeBell();
  readonly listen = this.#bell.listen;

  get shown(): boolean {
    return this.#shown;
  }

  readonly show = (): void => {
    this.stop();
    this.#turn(true);
    this.#timer = setTimeout(() => this.#turn(false), HINT_MS);
  };

  stop(): void {
    clearTimeout(this.#timer);
  }

  #turn(shown: boolean): void {
    if (shown === this.#shown) return;
    this.#shown = shown;
    this.#bell.ring();
  }
}

/** The hints come with the page and with another kind of them. */
export function useHintClock(kind: HintKind): HintClock {
  const [clock] = useState(() => new HintClock());
  // biome-ignore lint/correctness/useExhaustiveDependencies: another kind of hints is news
  useEffect(() => {
    clock.show();
    return () => clock.stop();
  }, [clock, kind]);
  return clock;
}

export function useHintsShown(clock: HintClock, asked = true): boolean {
  return useSyncExternalStore(clock.listen, () => asked && clock.shown);
}

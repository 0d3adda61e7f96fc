import { useEffect, useState } from 'react';
import { hasOpenModal } from '@/kit/dialogs/modal-queue';
import { type Cell, makeCell } from '../engine/cell';
import { CLOCK, type Clock } from '../engine/clock';
import { keyWakesChrome } from './remote-keys';

/** The chrome hides this long after the last key, as long as nothing holds it. */
export const IDLE_MS = 6000;

const nothing = () => {};

/** The player's controls come with a key and go by themselves. */
export class IdleChrome {
  readonly shown: Cell<boolean> = makeCell(true);
  readonly #clock: Clock;
  #held = true;
  #quietSelect = false;
  #takenAt = 0;
  #cancel = nothing;

  constructor(clock: Clock = CLOCK) {
    this.#clock = clock;
  }

  wake(): void {
    this.shown.set(true);
    this.#restart();
  }

  hide(): void {
    this.shown.set(false);
    this.#restart();
  }

  /** While held it stays; afterwards it has its full time. */
  hold(held: boolean): void {
    this.#held = held;
    this.#restart();
  }

  /** While it is hidden, select belongs to something else on the screen. */
  quietSelect(quiet: boolean): void {
    this.#quietSelect = quiet;
  }

  /** A control took the select that is still on its way here. */
  takeSelect(): void {
    this.#takenAt = this.#clock.now();
  }

  /** A remote event that nothing else took. */
  key(type: string): void {
    const quietSelect = this.#quietSelect && !this.shown.now();
    const wakes = keyWakesChrome(
      type,
      { quietSelect, takenAt: this.#takenAt, modal: hasOpenModal() },
      this.#clock.now(),
    );
    if (wakes) this.wake();
  }

  stop(): void {
    this.#cancel();
  }

  #restart(): void {
    this.#cancel();
    this.#cancel = nothing;
    if (this.shown.now() && !this.#held) this.#cancel = this.#clock.after(IDLE_MS, () => this.hide());
  }
}

export function useIdleChrome(hold: boolean, quietSelect: boolean): IdleChrome {
  const [chrome] = useState(() => new IdleChrome());
  useEffect(() => chrome.hold(hold), [chrome, hold]);
  useEffect(() => chrome.quietSelect(quietSelect), [chrome, quietSelect]);
  useEffect(() => () => chrome.stop(), [chrome]);
  return chrome;
}

export interface Subscription {
  remove(): void;
}

/** Listeners in the order in which they came. One that is removed meanwhile is not called any more. */
export class Emitter<Arguments extends unknown[]> {
  readonly #listeners = new Set<{ call: (...values: Arguments) => void }>();

  add(call: (...values: Arguments) => void): Subscription {
    const entry = { call };
    this.#listeners.add(entry);
    return { remove: () => this.#listeners.delete(entry) };
  }

  emit(...values: Arguments): void {
    for (const entry of [...this.#listeners]) if (this.#listeners.has(entry)) entry.call(...values);
  }
}

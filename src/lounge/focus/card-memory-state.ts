/** The card keys that each rail shows, in order. */
export type CardRails = Readonly<Record<string, readonly string[]>>;

export function flattenRails(rails: CardRails): string[] {
  return Object.values(rails).flat();
}

export function armOnReturn(focused: string | null, rails: CardRails, fallback: string | null): string | null {
  return focused !== null && flattenRails(rails).includes(focused) ? focused : fallback;
}

/** The card that stood before the lost one, or what is nearest to that. */
export function heirOfLostCard(
  previous: CardRails,
  rails: CardRails,
  lost: string,
  fallback: string | null,
): string | null {
  const rail = Object.keys(previous).find((id) => previous[id]?.includes(lost));
  if (rail === undefined) return fallback;
  const cards = rails[rail] ?? [];
  const place = previous[rail]?.indexOf(lost) ?? 0;
  return cards[Math.min(Math.max(0, place - 1), cards.length - 1)] ?? fallback;
}

/** Which card of a page should take focus, stepped by cards taking focus, focus settling and rails changing. */
export class CardMemoryState {
  focused: string | null = null;
  armed: string | null = null;
  #shown = false;
  /** The rails when focus was last settled. */
  #seen: CardRails | null = null;

  focus(key: string): void {
    this.focused = key;
    this.#shown = true;
    this.armed = null;
  }

  settle(settled: boolean, rails: CardRails, fallback: string | null): void {
    this.armed = settled ? armOnReturn(this.focused, rails, fallback) : null;
  }

  /** A lost card has an heir only when focus was on it or is due back. */
  reshape(rails: CardRails, settled: boolean, fallback: string | null, wanted = true): void {
    if (!settled) return;
    const previous = this.#seen ?? rails;
    this.#seen = rails;
    const present = this.focused !== null && flattenRails(rails).includes(this.focused);
    const lost = this.#shown && !present;
    this.#shown = present;
    if (lost && wanted && this.focused !== null) this.armed = heirOfLostCard(previous, rails, this.focused, fallback);
  }
}

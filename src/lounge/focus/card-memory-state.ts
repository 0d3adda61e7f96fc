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

/** The card of a page that the remote was on last, and who stands in for it once it is gone. */
export class CardMemoryState {
  focused: string | null = null;
  /** The rails when they last held that card. */
  #seen: CardRails | null = null;

  focus(key: string, rails: CardRails): void {
    this.focused = key;
    this.#seen = null;
    this.see(rails);
  }

  see(rails: CardRails): void {
    if (this.#shows(rails)) this.#seen = rails;
  }

  /** None as long as the card is there. */
  heir(rails: CardRails, fallback: string | null): string | null {
    if (this.focused === null || !this.#seen || this.#shows(rails)) return null;
    return heirOfLostCard(this.#seen, rails, this.focused, fallback);
  }

  #shows(rails: CardRails): boolean {
    return this.focused !== null && flattenRails(rails).includes(this.focused);
  }
}

/** The press that a finger is about to make. */
interface Press {
  giveUp: () => void;
}

let inHand: Press | null = null;

export function takeInHand(press: Press): void {
  inHand = press;
}

/** The touch has become a drag: what lies beneath the finger isn't pressed. */
export function giveUpPress(): void {
  inHand?.giveUp();
  inHand = null;
}

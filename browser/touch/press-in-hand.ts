/** The press that a finger is about to make. */
interface Press {
  giveUp: () => void;
}

let inHand: Press | null = null;
/** The touch has done what it can, as a long press or a drag: the click that follows it is no press. */
let spent = false;

export function takeInHand(press: Press): void {
  inHand = press;
}

export const isTouchSpent = (): boolean => spent;

export function spendTouch(): void {
  spent = true;
}

/** The touch has become a drag: what lies beneath the finger isn't pressed. */
export function giveUpPress(): void {
  spendTouch();
  inHand?.giveUp();
  inHand = null;
}

/** The click falls on whatever lies beneath the finger by then, such as the scrim of a sheet that a long press opened. */
export function swallowSpentClicks(): void {
  const begin = () => {
    spent = false;
  };
  window.addEventListener('pointerdown', begin, true);
  window.addEventListener('keydown', begin, true);
  window.addEventListener(
    'click',
    (event) => {
      if (!spent) return;
      spent = false;
      event.preventDefault();
      event.stopPropagation();
    },
    true,
  );
  // A browser offers to save a picture that is held.
  window.addEventListener('contextmenu', (event) => {
    if ((event as PointerEvent).pointerType === 'touch' && !(event.target as Element).matches('input, textarea')) {
      event.preventDefault();
    }
  });
}

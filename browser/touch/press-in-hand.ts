/** The second half of a double tap comes within so long, and so near. */
const DOUBLE_MS = 400;
const DOUBLE_REACH = 30;

/** The press that a finger is about to make, and where its touch began. */
export interface Press {
  element: Element;
  clientX: number;
  clientY: number;
  giveUp: () => void;
}

let inHand: Press | null = null;
let made: { press: Press; at: number } | null = null;
/** The touch has done what it can, as a long press or a drag: the click that follows it is no press. */
let spent = false;

export function takeInHand(press: Press): void {
  inHand = press;
}

/** Whether the finger's touch began on this element. */
export const isInHand = (element: Element): boolean => inHand?.element === element;

export function notePress(at: number): void {
  made = inHand && { press: inHand, at };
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

/** The second half of a double tap was meant for what the first one pressed, not for what has come up in its place. */
function isStray({ clientX, clientY, timeStamp }: PointerEvent): boolean {
  if (!made || timeStamp - made.at >= DOUBLE_MS) return false;
  const { press } = made;
  const near = Math.hypot(clientX - press.clientX, clientY - press.clientY) < DOUBLE_REACH;
  return near && !press.element.contains(document.elementFromPoint(press.clientX, press.clientY));
}

/** The click falls on whatever lies beneath the finger by then, such as the scrim of a sheet that a long press opened. */
export function swallowSpentClicks(): void {
  window.addEventListener(
    'pointerdown',
    (event) => {
      inHand = null;
      spent = isStray(event);
    },
    true,
  );
  window.addEventListener(
    'keydown',
    () => {
      inHand = null;
      spent = false;
    },
    true,
  );
  // With this one a text field would open its keyboard.
  window.addEventListener('mousedown', (event) => spent && event.preventDefault(), true);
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

/** A finger that begins so soon after a change can't have aimed at it. */
const AIM_MS = 300;

/** The press that a finger is about to make, and where its touch began. */
export interface Press {
  element: Element;
  clientX: number;
  clientY: number;
  giveUp: () => void;
}

let inHand: Press | null = null;
/** The last press that was made. What it has changed is seen from a moment on, which isn't known before that is drawn. */
let made: { press: Press; seenAt: number } | null = null;
/** The touch has done what it can, as a long press or a drag: the click that follows it is no press. */
let spent = false;

export function takeInHand(press: Press): void {
  inHand = press;
}

/** Whether the finger's touch began on this element. */
export const isInHand = (element: Element): boolean => inHand?.element === element;

/** `at` is when the touch was made: a busy page hears of it late, and draws what it changes later still. */
export function notePress(at: number): void {
  const note = inHand && { press: inHand, seenAt: Number.POSITIVE_INFINITY };
  made = note;
  if (!note) return;
  const heardAt = performance.now();
  // The first frame has the change, the second one comes when that is on the screen.
  requestAnimationFrame(() =>
    requestAnimationFrame(() => {
      note.seenAt = at + performance.now() - heardAt;
    }),
  );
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

/** Whoever taps again before the page that the first tap has brought is seen meant what lay there until then. */
function isStray({ timeStamp }: PointerEvent): boolean {
  if (!made || timeStamp >= made.seenAt + AIM_MS) return false;
  const { element, clientX, clientY } = made.press;
  return !element.contains(document.elementFromPoint(clientX, clientY));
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

import type { PanResponderCallbacks, PanResponderInstance } from 'react-native';
import { PanResponder as Ready } from 'react-native-web';
import { giveUpPress } from './press-in-hand';

/** Whether the gesture under way keeps the page from scrolling; null while there is none. */
let keeps: (() => boolean) | null = null;

/** A browser scrolls with the finger unless it is told at each move that the touch belongs to somebody. */
export function holdPage(): void {
  const hold = (event: TouchEvent) => {
    if (event.cancelable && keeps?.()) event.preventDefault();
  };
  // Heard after the page's own listeners, which grant the gesture with this very event.
  window.addEventListener('touchmove', hold, { passive: false });
}

/** Gestures as on a device: once one is granted, what lies beneath the finger isn't pressed and nothing scrolls. */
export const PanResponder = {
  create(plan: PanResponderCallbacks): PanResponderInstance {
    return Ready.create({
      ...plan,
      onPanResponderGrant(event, gesture) {
        giveUpPress();
        keeps = () => plan.onShouldBlockNativeResponder?.(event, gesture) ?? true;
        plan.onPanResponderGrant?.(event, gesture);
      },
      onPanResponderRelease(event, gesture) {
        keeps = null;
        plan.onPanResponderRelease?.(event, gesture);
      },
      onPanResponderTerminate(event, gesture) {
        keeps = null;
        plan.onPanResponderTerminate?.(event, gesture);
      },
    } satisfies PanResponderCallbacks) as PanResponderInstance;
  },
};

import { leaveApplication } from '../app-state';
import type { Subscription } from '../emitter';

type Listener = () => boolean | null | undefined;

const listeners: { call: Listener }[] = [];

/** Calls the listeners, newest first, until one returns true. */
export function answerBack(): boolean {
  return listeners.toReversed().some((entry) => listeners.includes(entry) && entry.call() === true);
}

export const BackHandler = {
  addEventListener(_event: 'hardwareBackPress', call: Listener): Subscription {
    const entry = { call };
    listeners.push(entry);
    return {
      remove: () => {
        const at = listeners.indexOf(entry);
        if (at >= 0) listeners.splice(at, 1);
      },
    };
  },
  exitApp: leaveApplication,
};

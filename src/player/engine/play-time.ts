import { useCallback, useSyncExternalStore } from 'react';
import { makeCell, patched } from './cell';
import type { PlayMoment, PlayTime } from './playback.types';

export interface PlayTimeStore extends PlayTime {
  set(change: Partial<PlayMoment>): void;
}

const START: PlayMoment = { position: 0, duration: 0, reachSec: 0, bufferedSec: 0 };

export function makePlayTime(start: Partial<PlayMoment> = {}): PlayTimeStore {
  const cell = makeCell<PlayMoment>({ ...START, ...start });
  return { ...cell, set: (change) => cell.set(patched(cell.now(), change)) };
}

/** The same time seen through a rule, such as one that ends the bar at the live edge. */
export function mapPlayTime(time: PlayTime, rule: (moment: PlayMoment) => PlayMoment): PlayTime {
  let from: PlayMoment | null = null;
  let to: PlayMoment = START;
  return {
    now: () => {
      const moment = time.now();
      if (moment !== from) {
        from = moment;
        to = rule(moment);
      }
      return to;
    },
    listen: time.listen,
  };
}

/** Draws its caller again only when the picked value changes; pick a number, a flag or the moment itself. */
export function usePlayTime(time: PlayTime): PlayMoment;
export function usePlayTime<T>(time: PlayTime, pick: (moment: PlayMoment) => T): T;
export function usePlayTime<T>(time: PlayTime, pick?: (moment: PlayMoment) => T): T | PlayMoment {
  const read = useCallback(() => (pick ? pick(time.now()) : time.now()), [time, pick]);
  return useSyncExternalStore(time.listen, read, read);
}

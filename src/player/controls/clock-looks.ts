import type { PlayTime } from '../engine/playback.types';

/**
 * Looks at the clock until the look says that it is done: at once, at intervals and whenever the playback moves, since
 * a busy machine delays its timers.
 */
export function lookAtClock(time: PlayTime, everyMs: number, look: (now: number) => boolean): () => void {
  const undo: (() => void)[] = [];
  const stop = () => {
    for (const step of undo.splice(0)) step();
  };
  const take = () => {
    if (look(Date.now())) stop();
  };
  const timer = setInterval(take, everyMs);
  undo.push(() => clearInterval(timer), time.listen(take));
  take();
  return stop;
}

/**
 * Sends saves one after another, or an old position could reach the service last. Of the saves that wait only the
 * newest goes out. A failed save is silent: the next report repairs it.
 */
export function saveQueue(): (save: () => Promise<void>) => Promise<void> {
  let running: Promise<void> | null = null;
  let waiting: { save: () => Promise<void>; ended: Promise<void> } | null = null;
  const start = (save: () => Promise<void>): Promise<void> => {
    const ended = save()
      .catch(() => {})
      .finally(() => {
        if (running === ended) running = null;
      });
    running = ended;
    return ended;
  };
  return (save) => {
    if (waiting) {
      waiting.save = save;
      return waiting.ended;
    }
    if (!running) return start(save);
    const next = { save, ended: Promise.resolve() };
    next.ended = running.then(() => {
      waiting = null;
      return start(next.save);
    });
    waiting = next;
    return next.ended;
  };
}

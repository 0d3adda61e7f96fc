export interface Bell {
  ring: () => void;
  /** Answers the function that removes the listener. */
  listen: (listener: () => void) => () => void;
}

export function makeBell(): Bell {
  const listeners = new Set<() => void>();
  return {
    ring: () => {
      // One listener may remove another.
      for (const listener of [...listeners]) if (listeners.has(listener)) listener();
    },
    listen: (listener) => {
      listeners.add(listener);
      return () => listeners.delete(listener);
    },
  };
}

export function subscribeTo(listeners: Set<() => void>, listener: () => void): () => void {
  listeners.add(listener);
  return () => {
    listeners.delete(listener);
  };
}

export function notify(listeners: Set<() => void>): void {
  for (const listener of [...listeners]) listener();
}

/** The platform's application state; only "active" means in front. */
export interface AppStateSource {
  currentState?: string | null;
  addEventListener(type: 'change', listener: (state: string) => void): { remove(): void };
}

export function watchAppState(source: AppStateSource, listener: (state: string) => void): () => void {
  const subscription = source.addEventListener('change', listener);
  return () => subscription.remove();
}

/** What a back press does where viewers are chosen and changed: nothing is left while it is being written. */
export function flowBackMove({ busy, editing }: { busy: boolean; editing: boolean }): 'hold' | 'close-editor' | 'exit' {
  if (busy) return 'hold';
  return editing ? 'close-editor' : 'exit';
}

/** Tells a fact, and takes it back when it changes or its teller goes: the answer is an effect's clean-up. */
export function reportHold(report: ((held: boolean) => void) | undefined, held: boolean): () => void {
  report?.(held);
  return () => report?.(false);
}

/** What a viewer flow has open when the back key comes. */
interface FlowState {
  /** A question waits for its answer. */
  approvalOpen: boolean;
  /** A back press has just answered one. */
  approvalSettling: boolean;
  /** The editor has something open that closes by itself. */
  layered: boolean;
  /** The editor writes. */
  busy: boolean;
  editing: boolean;
}

type FlowBackMove = 'dismiss-approval' | 'hold' | 'close-editor' | 'exit';

export function flowBackMove({ approvalOpen, approvalSettling, layered, busy, editing }: FlowState): FlowBackMove {
  if (approvalOpen) return 'dismiss-approval';
  if (busy || approvalSettling || layered) return 'hold';
  return editing ? 'close-editor' : 'exit';
}

/** Tells a fact, and takes it back when it changes or its teller goes: the answer is an effect's clean-up. */
export function reportHold(report: ((held: boolean) => void) | undefined, held: boolean): () => void {
  report?.(held);
  return () => report?.(false);
}

type DismissStep = Exclude<FlowBackMove, 'hold'>;

/** Where the platform itself takes a flow off the screen, everything in it ends at once, from the top down. */
export function nativeDismissSteps({
  busy,
  approvalOpen,
  editing,
  layer,
}: Pick<FlowState, 'busy' | 'approvalOpen' | 'editing'> & { layer: string }): DismissStep[] {
  if (busy) return [];
  const steps: [DismissStep, boolean][] = [
    ['dismiss-approval', approvalOpen],
    ['close-editor', editing],
    ['exit', layer === 'chooser'],
  ];
  return steps.flatMap(([step, taken]) => (taken ? step : []));
}

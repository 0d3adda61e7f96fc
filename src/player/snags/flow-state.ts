import { useCallback, useEffect, useRef, useState } from 'react';
import { useLatest } from '@/foundation';
import { flowDraft, flowReason, SNAG_START, type SnagAction, type SnagFlowState, snagFlow } from './flow';
import type { SnagPanelProps } from './snag.types';
import type { IncidentTest, SnagPost } from './state';

interface SnagFlowOptions extends Pick<SnagPanelProps, 'open' | 'scope' | 'side' | 'context'> {
  post: SnagPost['post'];
  test: IncidentTest['run'];
  stopTest: IncidentTest['stop'];
}

/** Leads a report from the first choice to its number. Each opening begins anew. */
export function useSnagFlow(options: SnagFlowOptions) {
  const latest = useLatest(options);
  const [state, setState] = useState(SNAG_START);
  /** The newest state, which may not be drawn yet. `generation` rises when results on their way are to be dropped. */
  const run = useRef({ state, openedAt: 0, generation: 0 });

  const act = useCallback(
    (action: SnagAction) => {
      run.current.state = snagFlow(run.current.state, action, latest.current.scope);
      setState(run.current.state);
    },
    [latest],
  );

  const { open } = options;
  useEffect(() => {
    if (!open) return undefined;
    const flow = run.current;
    flow.openedAt = Date.now();
    return () => {
      flow.generation += 1;
      latest.current.stopTest();
      act({ type: 'reset' });
    };
  }, [open, act, latest]);

  const send = useCallback(async () => {
    const flow = run.current;
    const chosen: SnagFlowState = flow.state;
    if (chosen.at !== 'confirm' && chosen.at !== 'failed') return;
    flow.generation += 1;
    const { generation } = flow;
    act({ type: 'send' });
    let tests = null;
    if (flowReason(chosen)?.runsTests) {
      const { side, test } = latest.current;
      tests = await test(side).catch(() => []);
      if (generation !== flow.generation) return;
      act({ type: 'tested' });
    }
    const { context, post, scope } = latest.current;
    const draft = flowDraft(chosen, scope, { ...context(), openedAt: flow.openedAt }, tests);
    const result = draft && (await post(draft).catch(() => null));
    if (generation !== flow.generation) return;
    act(result?.ok ? { type: 'sent', reportId: result.id } : { type: 'failed' });
  }, [act, latest]);

  return { state, act, send };
}

import type { useTexts } from '@/foundation';
import { localNumber } from '@/foundation';
import { SNAG_GROUP_COPY, SNAG_STEP_COPY } from './copy';
import { flowReason, type SnagAction, type SnagFlowState } from './flow';
import { chosenTarget, groupChoices, reasonChoices, targetsFor } from './reasons';
import type { SnagScope } from './snag.types';

type Translate = ReturnType<typeof useTexts>;

/** One choice of a step. */
export interface SnagPick {
  key: string;
  text: string;
  action: SnagAction;
}

export function snagHeading(t: Translate, state: SnagFlowState): string {
  const ofCaptions = state.at === 'target' && flowReason(state)?.target === 'text';
  return t(SNAG_STEP_COPY[ofCaptions ? 'scriptTarget' : state.at]);
}

export function snagPicks(t: Translate, state: SnagFlowState, scope: SnagScope): SnagPick[] {
  const reason = flowReason(state);
  switch (state.at) {
    case 'group':
      return groupChoices(scope).map((group) => ({
        key: group,
        text: t(SNAG_GROUP_COPY[group]),
        action: { type: 'group', group },
      }));
    case 'reason':
      return reasonChoices(state.group, scope).map(({ label, textKey }) => ({
        key: label,
        text: t(textKey),
        action: { type: 'reason', label },
      }));
    case 'target':
      return targetsFor(reason, scope).map(({ id, label }) => ({
        key: id,
        text: label,
        action: { type: 'target', trackId: id },
      }));
    case 'qualifier':
      return (reason?.qualifiers ?? []).map(({ label, textKey }) => ({
        key: label,
        text: t(textKey),
        action: { type: 'qualifier', label },
      }));
    default:
      return [];
  }
}

/** What was chosen, line by line. */
export function snagSummary(t: Translate, state: SnagFlowState, scope: SnagScope): string[] {
  const reason = flowReason(state);
  if (!reason) return [];
  const qualifier = reason.qualifiers?.find(({ label }) => label === state.qualifier);
  const track = chosenTarget(state.target, reason, scope);
  return [t(reason.textKey), ...(track ? [track.label] : []), ...(qualifier ? [t(qualifier.textKey)] : [])];
}

/** By how much the captions are shifted, where that is reported. */
export function offsetText(t: Translate, state: SnagFlowState, offsetMs: number): string | null {
  if (!flowReason(state)?.carriesOffset || offsetMs === 0) return null;
  return t(SNAG_STEP_COPY.captionOffset, { sec: localNumber((offsetMs / 1000).toFixed(1)) });
}

export const takesNote = (state: SnagFlowState): boolean =>
  state.at === 'confirm' && flowReason(state)?.takesNote === true;

import { useState } from 'react';
import { i18n, useLatest, useTexts } from '@/foundation';
import { raiseAlert, requestApprove } from '@/kit';
import { qk, useMutation } from '@/state';
import { batchNotice, stashBatch } from './batch';
import { STASH_COPY } from './copy';
import { useStashGradePrompt } from './grade-prompt';
import { useStashOwner, useStashResolver } from './owner';
import { arcStashState, findStash, type StashPlan } from './plans';
import { useStashPreflight } from './preflight';
import type { StashItem } from './stash.types';
import { type StashActions, useStashActions, useStashCoordinator, useStashFact, useStashList } from './stashes';
import { stashButtonCaption, stashButtonPressAction } from './status-texts';

/** Downloads titles. It goes on to its end when the page that began it is closed. */
function useCatalogBatch() {
  const owner = useStashOwner();
  const preflight = useStashPreflight(STASH_COPY.freeSpaceForTitles);
  const resolve = useStashResolver();
  const askGrade = useStashGradePrompt();
  const manager = useStashCoordinator();
  const items = useStashList();
  return useMutation<void, Error, readonly StashPlan[]>({
    mutationKey: qk.detail('downloads', 'catalog'),
    mutationFn: async (plans) => {
      if (owner === null || !(await preflight())) return;
      const result = await stashBatch(plans, {
        owner,
        resolve,
        find: (ref) => findStash(items(), owner, ref),
        askGrade,
        enqueue: (request) => manager.enqueue(request),
      });
      const notice = batchNotice(result);
      if (notice) raiseAlert(notice.title, notice.body);
    },
  });
}

export function confirmStashRemoval(id: string, { remove }: StashActions): void {
  requestApprove({
    title: i18n.t(STASH_COPY.removeTitle),
    message: i18n.t(STASH_COPY.removeBody),
    approveLabel: i18n.t(STASH_COPY.remove),
    destructive: true,
    onApprove: () => remove(id),
  });
}

interface CatalogStash {
  /** Whether there is a button at all. */
  shown: boolean;
  /** For `StashProgressRing`, with `busy` as its `enqueuing`. */
  item: StashItem | null;
  busy: boolean;
  caption: string;
  press: () => void;
}

/** The download button of a film or a chapter. */
export function useCatalogStash(plan: StashPlan | null | undefined): CatalogStash {
  useTexts();
  const owner = useStashOwner();
  const item = useStashFact((items) => (plan ? findStash(items, owner, plan.stash.ref) : null));
  const actions = useStashActions();
  const { canCopy } = useStashCoordinator();
  const { mutate, isPending: busy } = useCatalogBatch();
  const latest = useLatest({ plan, item, busy, actions, mutate });
  const [press] = useState(() => () => {
    const { plan, item, busy, actions, mutate } = latest.current;
    if (!plan || busy) return;
    const action = stashButtonPressAction(item);
    if (action === 'enqueue') mutate([plan]);
    else if (item && action !== 'none') actions[action](item.id);
    else if (item?.status === 'completed') confirmStashRemoval(item.id, actions);
  });
  return { shown: Boolean(plan) && canCopy, item, busy, caption: stashButtonCaption(item, busy), press };
}

export interface ArcStash {
  shown: boolean;
  caption: string;
  disabled: boolean;
  press: () => void;
}

/** The button that downloads what is missing of a season. */
export function useArcStash(plans: readonly StashPlan[]): ArcStash {
  const t = useTexts();
  const owner = useStashOwner();
  const { canCopy } = useStashCoordinator();
  const state = useStashFact((items) =>
    arcStashState(
      plans.map(({ stash }) => stash.ref),
      (ref) => findStash(items, owner, ref),
    ),
  );
  const { mutate, isPending: busy } = useCatalogBatch();
  const disabled = busy || state === 'saved';
  const latest = useLatest({ plans, disabled, mutate });
  const [press] = useState(() => () => {
    const { plans, disabled, mutate } = latest.current;
    if (!disabled) mutate(plans);
  });
  const texts = {
    none: STASH_COPY.downloadArc,
    partial: STASH_COPY.downloadArc,
    saving: STASH_COPY.arcSaving,
    saved: STASH_COPY.arcSaved,
  };
  return {
    shown: plans.length > 0 && canCopy,
    caption: t(busy ? STASH_COPY.preparing : texts[state]),
    disabled,
    press,
  };
}

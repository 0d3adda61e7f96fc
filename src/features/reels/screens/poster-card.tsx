import { memo, useCallback } from 'react';
import { PINS_COPY, pinFailureCopy } from '@/features/hub/copy';
import type { CatalogueCard } from '@/features/hub/list-records';
import { usePinned, usePinToggle } from '@/features/hub/overrides';
import { pinShelfHold } from '@/features/hub/pin-marks';
import { tallyShare } from '@/features/hub/play-tallies';
import { i18n, useTexts } from '@/foundation';
import { CoverCard, raiseAlert, requestApprove } from '@/kit';
import type { FocusNode } from '@/lounge';
import { sagaBadgeKey, shelfPinTarget } from '../play-labels';
import type { ReelKind } from '../records.types';
import { POSTER_H, POSTER_W } from '../tv-layout';

export type OpenTitle = (kind: ReelKind, id: string) => void;
export type HoldCard = (card: CatalogueCard, pinned: boolean) => void;

/** Unique within its page: the rail, the kind and the title. */
export function cardKey(rail: number | string, card: Pick<CatalogueCard, 'kind' | 'id'>): string {
  return `${rail}:${card.kind}:${card.id}`;
}

export interface CardActions {
  onFocusItem: (key: string, card: CatalogueCard) => void;
  onOpen: OpenTitle;
  onHold: HoldCard;
}

export interface ReelsCardProps extends CardActions {
  card: CatalogueCard;
  focusKey: string;
  preferred: boolean;
  nodeRef?: (node: FocusNode | null) => void;
}

/** The poster of a film or a series. */
export const ReelsCard = memo(function ReelsCard({
  card,
  focusKey,
  preferred,
  nodeRef,
  onFocusItem,
  onOpen,
  onHold,
}: ReelsCardProps) {
  const t = useTexts();
  const pinned = usePinned(card.kind, card.id, card.pinned);
  const badge = sagaBadgeKey(card);
  const progress = card.kind === 'reel' ? card.progress : card.kind === 'saga' ? tallyShare(card.tally) : null;
  return (
    <CoverCard
      focusRef={nodeRef}
      title={card.title}
      hideTitle
      url={card.art}
      width={POSTER_W}
      height={POSTER_H}
      pinned={pinned}
      overlayLabel={badge ? t(badge) : undefined}
      progress={progress}
      hasTVPreferredFocus={preferred}
      onFocus={() => onFocusItem(focusKey, card)}
      onPress={() => onOpen(card.kind as ReelKind, card.id)}
      onLongPress={() => onHold(card, pinned)}
    />
  );
});

/** How a rail or a grid draws the cards of its category. */
export function useCategoryCards(
  category: number,
  preferredKey: string | undefined,
  /** Takes the first card. */
  firstRef: ((node: FocusNode | null) => void) | undefined,
  { onFocusItem, onOpen, onHold }: CardActions,
) {
  const keyOf = useCallback((card: CatalogueCard) => cardKey(category, card), [category]);
  const drawCard = useCallback(
    (card: CatalogueCard, index: number) => {
      const key = keyOf(card);
      return (
        <ReelsCard
          card={card}
          focusKey={key}
          preferred={key === preferredKey}
          nodeRef={index === 0 ? firstRef : undefined}
          onFocusItem={onFocusItem}
          onOpen={onOpen}
          onHold={onHold}
        />
      );
    },
    [keyOf, preferredKey, firstRef, onFocusItem, onOpen, onHold],
  );
  return { keyOf, drawCard };
}

/** A long press pins at once and asks before it unpins. */
export function useCardHold(onDialog?: (open: boolean) => void): HoldCard {
  const toggle = usePinToggle((previous) => raiseAlert(i18n.t(pinFailureCopy(previous))));
  return useCallback(
    (card, pinned) => {
      const target = shelfPinTarget(card);
      if (pinShelfHold(pinned) === 'flip') {
        toggle(target);
        return;
      }
      onDialog?.(true);
      requestApprove({
        title: i18n.t(PINS_COPY.unpinTitle),
        message: card.title,
        approveLabel: i18n.t(PINS_COPY.remove),
        onApprove: () => {
          onDialog?.(false);
          toggle(target);
        },
        onCancel: () => onDialog?.(false),
      });
    },
    [toggle, onDialog],
  );
}

import { type ReactNode, type RefObject, useRef } from 'react';
import {
  entryClaims,
  type FocusNode,
  focusableDisabled,
  pressUnlessDisabled,
  usePalette,
  usePreferredNudge,
} from '@/kit';
import { useModalEntryLock } from '@/lounge';
import type { PickRow } from '../engine/tracks/picks.types';
import { pickLanding } from './pick-frames';

/** Whatever the language's direction. A plain style, since a browser's style sheets refuse it. */
export const LEFT_TO_RIGHT = { direction: 'ltr' } as const;

/** What a picker shows, in either look. */
export interface PickPanelProps {
  title: string;
  rows: readonly PickRow[];
  onPick: (key: string) => void;
  /** With it a row can make its language the default. */
  onStar?: (key: string) => void;
  header?: ReactNode;
  footer?: ReactNode;
}

/** Makes a row the remote control's way in. */
export interface PickEntry {
  ref: RefObject<FocusNode | null>;
  hasTVPreferredFocus: boolean;
  onFocus: () => void;
}

/** The part of a row that picks it. */
export interface ChoiceProps {
  row: PickRow;
  entry?: PickEntry;
  onPress: () => void;
}

/**
 * The places of the rows that take the first focus and that are brought into view. A panel stands only while its dialog
 * is open, so that each opening lands anew.
 */
export function usePickLanding(rows: readonly PickRow[]): { focus: number; scroll: number; entry: PickEntry } {
  const { isTV } = usePalette();
  const landing = pickLanding(rows, isTV);
  const hasTarget = landing.focus >= 0;
  const { released, release } = useModalEntryLock(true, hasTarget);
  const claims = entryClaims(isTV, true, hasTarget, released);
  const ref = useRef<FocusNode>(null);
  usePreferredNudge(ref, claims);
  return { ...landing, entry: { ref, hasTVPreferredFocus: claims, onFocus: release } };
}

export function choiceProps({ label, note, selected, disabled }: PickRow, tv: boolean, onPress: () => void) {
  return {
    disabled: focusableDisabled(disabled, tv),
    onPress: pressUnlessDisabled(disabled, onPress),
    accessibilityRole: 'button',
    accessibilityLabel: note ? `${label}, ${note}` : label,
    accessibilityState: { selected, disabled },
  } as const;
}

export const hasStar = ({ starred, disabled }: PickRow): boolean => !disabled && starred !== undefined;

export function starProps({ starred, starLabel }: PickRow, onPress: () => void) {
  return {
    onPress,
    accessibilityRole: 'checkbox',
    accessibilityLabel: starLabel,
    accessibilityState: { checked: starred },
  } as const;
}

import { remoteMove } from '@/foundation';
import type { IconName } from '@/kit/icons/glyphs';
import type { PaletteColors } from '@/kit/palette/brand-colors';

/** Sizes in layout units, times in milliseconds. */
export const FOLD_RAIL = {
  shutWidth: 100,
  openWidth: 360,
  padY: 40,
  openPadX: 25,
  markOpen: { width: 200, height: 90 },
  markShut: { width: 64, height: 44 },
  markGap: 20,
  rowHeight: 60,
  rowGap: 10,
  rowPadX: 15,
  rowRadius: 12,
  rowNudge: 1.12,
  icon: 32,
  labelGap: 20,
  bar: { width: 4, inset: 10, radius: 2 },
  divider: { height: 2, gap: 5 },
  find: { height: 52, icon: 26, filterIcon: 24 },
  emblem: 52,
  emblemNudge: 1.06,
  badgePadY: 7.5,
  badgePadX: 10,
  badgeTextGap: 15,
  lift: { radius: 24, drop: 8, opacity: 0.5 },
  settleMs: 150,
  foldMs: 250,
} as const;

export interface FoldItem {
  key: string;
  icon: IconName;
  label: string;
}

interface FoldBands {
  top: FoldItem[];
  floor: FoldItem[];
}

interface FoldSeam {
  up: Map<string, string>;
  down: Map<string, string>;
}

interface TimerPair {
  later(step: () => void, ms: number): unknown;
  cancel(handle: unknown): void;
}

export interface FoldTracker {
  enter(): void;
  leave(): void;
  shut(): void;
  holds(): boolean;
  dispose(): void;
}

const platformTimers: TimerPair = {
  later: (step, ms) => setTimeout(step, ms),
  cancel: (handle) => clearTimeout(handle as ReturnType<typeof setTimeout>),
};

export function foldBands(items: readonly FoldItem[], floorKeys: readonly string[] = []): FoldBands {
  return {
    top: items.filter((item) => !floorKeys.includes(item.key)),
    floor: items.filter((item) => floorKeys.includes(item.key)),
  };
}

/** The moves across the gap between the bands, and the end at the lowest row. */
export function foldSeam({ top, floor }: FoldBands): FoldSeam {
  const seam: FoldSeam = { up: new Map(), down: new Map() };
  const bottom = floor.at(-1) ?? top.at(-1);
  if (bottom) seam.down.set(bottom.key, bottom.key);
  const lastTop = top.at(-1);
  const firstFloor = floor[0];
  if (lastTop && firstFloor) {
    seam.up.set(firstFloor.key, lastTop.key);
    seam.down.set(lastTop.key, firstFloor.key);
  }
  return seam;
}

export function foldTint(active: boolean, focused: boolean): keyof PaletteColors & string {
  if (active) return 'accentInk';
  return focused ? 'textPrimary' : 'textSecondary';
}

/** Opens the rail when focus has rested in it, and folds it a moment after focus has left. */
export function foldTracker(onOpen: (open: boolean) => void, timers: TimerPair = platformTimers): FoldTracker {
  let count = 0;
  let open = false;
  let opening: unknown = null;
  let folding: unknown = null;

  const drop = (handle: unknown) => {
    if (handle !== null) timers.cancel(handle);
    return null;
  };
  const turn = (next: boolean) => {
    open = next;
    onOpen(next);
  };

  return {
    enter() {
      count += 1;
      folding = drop(folding);
      if (open || opening !== null) return;
      opening = timers.later(() => {
        opening = null;
        if (count > 0) turn(true);
      }, FOLD_RAIL.settleMs);
    },
    leave() {
      count = Math.max(0, count - 1);
      if (count > 0) return;
      opening = drop(opening);
      folding = drop(folding);
      folding = timers.later(() => {
        folding = null;
        if (count === 0) turn(false);
      }, FOLD_RAIL.foldMs);
    },
    shut() {
      opening = drop(opening);
      folding = drop(folding);
      turn(false);
    },
    holds: () => count > 0,
    dispose() {
      opening = drop(opening);
      folding = drop(folding);
    },
  };
}

export function foldExitsRight(
  event: { eventType: string; eventKeyAction?: number | undefined },
  holds: boolean,
): boolean {
  return holds && remoteMove(event.eventType, event.eventKeyAction) === 'right';
}

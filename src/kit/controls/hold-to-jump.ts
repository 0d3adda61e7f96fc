import { useEffect, useMemo } from 'react';
import { useLatest } from '@/foundation';

/** The time between two jumps. */
export const HOLD_JUMP_TICK_MS = 350;
/** How long a step button is held before it starts to jump. */
export const HOLD_JUMP_DELAY_MS = 400;

const HOLD_CAP_MS = 30_000;
/** Jumps in seconds by the time held, the longest time first. */
const STAGES = [
  { from: 7300, jump: 300 },
  { from: 2100, jump: 60 },
  { from: 0, jump: 30 },
] as const;

export type HoldDirection = 1 | -1;

export interface HoldJumpOptions {
  /** The owner's own step in seconds; no jump is shorter. */
  stageSec: number;
  /** Gets each jump in seconds, negative when going back. */
  onStage: (jump: number) => void;
  onRelease: () => void;
  beatMs?: number;
}

export interface HoldJump {
  start: (direction: HoldDirection) => void;
  stop: () => void;
  holding: () => boolean;
}

function stageJump(heldMs: number): number {
  return STAGES.find(({ from }) => heldMs >= from)?.jump ?? 0;
}

/** Repeats jumps that grow while a direction is held. It moves nothing: the owner adds the jumps up. */
export function useHoldJump(options: HoldJumpOptions): HoldJump {
  const latest = useLatest(options);

  const hold = useMemo(() => {
    let held: HoldDirection | null = null;
    let beats = 0;
    let beat: ReturnType<typeof setInterval> | undefined;
    let cap: ReturnType<typeof setTimeout> | undefined;

    const drop = () => {
      held = null;
      clearInterval(beat);
      clearTimeout(cap);
    };
    const jump = (direction: HoldDirection, beatMs: number) => {
      const { stageSec, onStage } = latest.current;
      onStage(direction * Math.max(stageJump(beats * beatMs), stageSec));
    };
    const stop = () => {
      if (held === null) return;
      drop();
      latest.current.onRelease();
    };
    const start = (direction: HoldDirection) => {
      if (held === direction) return;
      drop();
      const { beatMs = HOLD_JUMP_TICK_MS } = latest.current;
      held = direction;
      beats = 0;
      beat = setInterval(() => {
        beats += 1;
        jump(direction, beatMs);
      }, beatMs);
      cap = setTimeout(stop, HOLD_CAP_MS);
      jump(direction, beatMs);
    };
    return { start, stop, holding: () => held !== null, drop };
  }, [latest]);

  useEffect(() => hold.drop, [hold]);
  return hold;
}

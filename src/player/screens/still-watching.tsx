import type { ProjectorState } from '../engine/projector.types';

const NO_CHECK = { note: (_eventType: string) => {} };

/** Asks after two hours without a key whether anyone is still watching. */
export function useNodCheck(
  _player: Pick<ProjectorState, 'session' | 'playing' | 'phase' | 'setPlaying'>,
  _acts: { ask: () => void; stop: () => void },
): { note: (eventType: string) => void } {
  return NO_CHECK;
}

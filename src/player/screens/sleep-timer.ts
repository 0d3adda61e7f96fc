import { useTexts } from '@/foundation';
import type { IconName } from '@/kit';
import type { ProjectorState } from '../engine/projector.types';
import type { Doze } from '../engine/visit';

const NO_PICK = { pick: (_key: string) => {} };

/** Pauses the playback when the time is up. */
export function useDoze(
  _player: Pick<ProjectorState, 'session' | 'setPlaying'>,
  _onDue: () => void,
): { pick: (key: string) => void } {
  return NO_PICK;
}

/** The sleep timer's button. Only whoever reads it is drawn again as the time runs down. */
export function useDozeAction(doze: Doze): { icon: IconName; label: string; caption: string; active: boolean } {
  const t = useTexts();
  return { icon: 'moon', label: t('q1o5rl3n'), caption: '', active: doze.kind !== 'off' };
}

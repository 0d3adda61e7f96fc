import type { EndStep } from './playback.types';

/** The sleep timer. */
export type Doze = { kind: 'off' } | { kind: 'timer'; minutes: number; deadline: number } | { kind: 'end' };

export const DOZE_OFF: Doze = { kind: 'off' };

/** At the end of a showing the sleep timer stops the roll to the next one. */
export function dozeEndStep(step: EndStep, doze: Doze): EndStep {
  return step === 'next' && doze.kind === 'end' ? 'close' : step;
}

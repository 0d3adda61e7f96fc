import { device } from '@/device';
import { projectorPage } from './player-slot';

/** Loads what a film needs before anybody has pressed it. */
export function warmPlayer(): void {
  projectorPage.warm();
  device().video.warmUp?.();
}

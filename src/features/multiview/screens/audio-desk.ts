import { useSyncExternalStore } from 'react';
import { makeBell } from '@/foundation';
import { type AudioFocus, audible, focusTile, reconcile, startAudio } from '../audio-focus';
import type { TileIds } from '../tile-set';

/** Who is heard. The sound moves with every key, so it draws the two tiles that it concerns and not the page. */
export class AudioDesk {
  #focus: AudioFocus = startAudio([], null);
  #begun = false;
  readonly #bell = makeBell();
  readonly listen = this.#bell.listen;

  get focus(): AudioFocus {
    return this.#focus;
  }

  change(step: (focus: AudioFocus) => AudioFocus): void {
    const next = step(this.#focus);
    if (next === this.#focus) return;
    this.#focus = next;
    this.#bell.ring();
  }

  /** The sound never stays with a tile that has gone. */
  follow(ids: TileIds, wanted: string | null): void {
    this.change((focus) => (this.#begun ? reconcile(focus, ids) : startAudio(ids, wanted)));
    this.#begun = true;
  }

  move(ids: TileIds, id: string): void {
    this.change((focus) => focusTile(focus, ids, id));
  }
}

/** "silent": the tile would be heard if the sound were not off. */
export type Hearing = 'heard' | 'silent' | null;

export function useHearing(desk: AudioDesk, id: string): Hearing {
  return useSyncExternalStore(desk.listen, () => {
    const { focus } = desk;
    if (audible(focus, id)) return 'heard';
    return focus.owner === id ? 'silent' : null;
  });
}

import { useEffect, useState } from 'react';
import { TVEventHandler } from 'react-native';
import { isTelevision } from '@/device';
import { isRecent } from '@/foundation/is-recent';

const SHIELD_MS = 700;
const ARROWS = new Set(['up', 'down', 'left', 'right']);

/** Tells presses that were meant from the tail of the long press that opened a dialog. */
class PickShield {
  #openedAt = Number.NEGATIVE_INFINITY;
  #longSelectAt = Number.NEGATIVE_INFINITY;
  #moved = false;

  open(now: number): void {
    this.#openedAt = now;
    this.#longSelectAt = now;
    this.#moved = false;
  }

  remoteEvent(type: string, now: number): void {
    if (type === 'longSelect') this.#longSelectAt = now;
    else if (ARROWS.has(type)) this.#moved = true;
  }

  isRealPress(now: number): boolean {
    return this.#moved || ![this.#openedAt, this.#longSelectAt].some((at) => isRecent(at, SHIELD_MS, now));
  }
}

/** A new open key that is set starts the shield anew. */
export function useErrantPickShield(openKey: unknown): { isRealPress: () => boolean } {
  const [shield] = useState(() => new PickShield());
  const [answer] = useState(() => ({ isRealPress: () => !isTelevision() || shield.isRealPress(Date.now()) }));
  useEffect(() => {
    if (!openKey) return undefined;
    shield.open(Date.now());
    if (!isTelevision()) return undefined;
    const listener = TVEventHandler.addListener(({ eventType }) => shield.remoteEvent(eventType, Date.now()));
    return () => listener?.remove();
  }, [openKey, shield]);
  return answer;
}

import { useState, useSyncExternalStore } from 'react';
import type { CatalogueCard } from '@/features/hub/list-records';
import { makeBell } from '@/foundation';

/** How long focus rests on a card before the hero follows it. */
const FEATURE_DELAY_MS = 150;

export interface FeaturedStore {
  set: (card: CatalogueCard) => void;
  clear: () => void;
  get: () => CatalogueCard | null;
  subscribe: (listener: () => void) => () => void;
}

export function createFeaturedStore(delayMs = FEATURE_DELAY_MS): FeaturedStore {
  let value: CatalogueCard | null = null;
  let pending: ReturnType<typeof setTimeout> | undefined;
  const bell = makeBell();
  const turn = (next: CatalogueCard | null) => {
    if (next === value) return;
    value = next;
    bell.ring();
  };
  return {
    set(card) {
      clearTimeout(pending);
      pending = setTimeout(() => turn(card), delayMs);
    },
    clear() {
      clearTimeout(pending);
      turn(null);
    },
    get: () => value,
    subscribe: bell.listen,
  };
}

export function useFeaturedStore(): FeaturedStore {
  return useState(() => createFeaturedStore())[0];
}

export function useFeatured(store: FeaturedStore): CatalogueCard | null {
  return useSyncExternalStore(store.subscribe, store.get);
}

export function featuredOr(value: CatalogueCard | null, fallback: CatalogueCard | null): CatalogueCard | null {
  return value ?? fallback;
}

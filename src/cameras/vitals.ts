import { device } from '@/device';
import { isRecord } from '@/foundation';

const SLOT = '@tarn/vitals';
const SAVE_MS = 2000;

export type VitalsEvent =
  | { type: 'attempt' | 'firstFrame' | 'playing' | 'error'; id: string; at: number }
  | { type: 'bandwidth'; id: string; kbps: number };

/** The health of one camera; times in milliseconds since the epoch. */
export interface SightVitals {
  online?: boolean;
  lastSeen?: number;
  lastFailure?: number;
  startupMs?: number;
  kbps?: number;
  attemptAt?: number | null;
}

export function stepVitals(vitals: SightVitals, event: VitalsEvent): SightVitals {
  if (event.type === 'bandwidth') {
    return event.kbps > 0 && Number.isFinite(event.kbps) ? { ...vitals, kbps: Math.round(event.kbps) } : vitals;
  }
  const { type, at } = event;
  if (type === 'attempt') return { ...vitals, attemptAt: at };
  if (type === 'error') return { ...vitals, online: false, lastFailure: at, attemptAt: null };
  const seen = { ...vitals, online: true, lastSeen: at };
  if (type === 'playing') return seen;
  const since = vitals.attemptAt;
  return { ...seen, attemptAt: null, ...(since != null && since <= at && { startupMs: at - since }) };
}

let cameras: Promise<Map<string, SightVitals>> | undefined;
let saving = false;

async function load(): Promise<Map<string, SightVitals>> {
  try {
    const kept: unknown = JSON.parse((await device().store.get(SLOT)) ?? '{}');
    return new Map(isRecord(kept) ? Object.entries(kept as Record<string, SightVitals>) : []);
  } catch {
    // Vitals grow anew with every playback.
    return new Map();
  }
}

async function note(event: VitalsEvent): Promise<void> {
  cameras ??= load();
  const known = await cameras;
  known.set(event.id, stepVitals(known.get(event.id) ?? {}, event));
  if (saving) return;
  saving = true;
  setTimeout(() => {
    saving = false;
    device()
      .store.set(SLOT, JSON.stringify(Object.fromEntries(known)))
      .catch(() => {});
  }, SAVE_MS);
}

/** Told by every view of a camera. */
export function reportVitals(event: VitalsEvent): void {
  void note(event);
}

import { device } from '@/device';
import { makeBell } from '../bell';
import { getAppPersona } from '../persona';

const PROBE_MS = 5000;

const bell = makeBell();
let unplugged = false;
let launchCheck: Promise<boolean> | null = null;

/** "backend." before the host of the brand's site; nothing without a site. */
export function backendSeed(siteUrl: string): string {
  const host = siteUrl.replace(/^https?:\/\//i, '').replace(/\/.*$/, '');
  return host && `backend.${host}`;
}

export const isUnplugged = (): boolean => unplugged;
export const watchReach = bell.listen;

export function markReach(reachable: boolean): void {
  if (unplugged === !reachable) return;
  unplugged = !reachable;
  bell.ring();
}

/** Any answer at all counts as reachable. */
export async function probeReach(): Promise<boolean> {
  const seed = backendSeed(getAppPersona().siteUrl);
  if (!seed) return !unplugged;
  const { signal, stop } = deadline(PROBE_MS);
  let reachable = true;
  try {
    await device().send({ method: 'HEAD', url: `https://${seed}/api/`, headers: {}, signal });
  } catch {
    reachable = false;
  }
  stop();
  markReach(reachable);
  return reachable;
}

/** The first check of the process; later calls share its answer. */
export function reachAtLaunch(): Promise<boolean> {
  if (!launchCheck) {
    device().watchNetwork((connected) => {
      // A network that came back may still not lead to the service.
      if (connected) void probeReach();
      else markReach(false);
    });
    launchCheck = probeReach();
  }
  return launchCheck;
}

/** Fires its signal after the time, by hand: the ready-made signals end with another error. */
export function deadline(ms: number): { signal: AbortSignal; stop: () => void } {
  const controller = new AbortController();
  const timer = setTimeout(() => controller.abort(), ms);
  return { signal: controller.signal, stop: () => clearTimeout(timer) };
}

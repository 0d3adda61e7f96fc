import { device } from '@/device';
import { makeBell } from '../bell';
import { getAppPersona } from '../persona';
import { WireFault } from './faults';

const PROBE_MS = 5000;
/** An address that the device refuses was never sent, so it says nothing about the network. */
const SENDABLE_HOST = /^https?:\/\/([^/?#\s]+)/i;

const bell = makeBell();
let unplugged = false;
let launchCheck: Promise<boolean> | null = null;
let asking = false;
let mainHost = () => backendSeed(getAppPersona().siteUrl);

/** "backend." before the host of the brand's site; nothing without a site. */
export function backendSeed(siteUrl: string): string {
  const host = siteUrl.replace(/^https?:\/\//i, '').replace(/\/.*$/, '');
  return host && `backend.${host}`;
}

export const isUnplugged = (): boolean => unplugged;
export const watchReach = bell.listen;

/** The line is judged by one host: the signed-in pass's own, before a sign-in that of the brand. */
export function judgeReachBy(host: () => string): void {
  mainHost = host;
}

export function markReach(reachable: boolean): void {
  if (unplugged === !reachable) return;
  unplugged = !reachable;
  bell.ring();
}

/**
 * What a request tells of the line: an answer of the main host that it is there. A silence, whosever it is, may be that
 * of one route, so the line itself is asked.
 */
export function noteReach(url: string, answered: boolean): void {
  const host = SENDABLE_HOST.exec(url)?.[1]?.toLowerCase();
  if (!host) return;
  if (answered) {
    if (host === mainHost().toLowerCase()) markReach(true);
  } else if (!unplugged && !asking) {
    asking = true;
    void probeReach().finally(() => {
      asking = false;
    });
  }
}

/** Any answer at all counts as reachable. */
export async function probeReach(): Promise<boolean> {
  const host = mainHost();
  if (!host) return !unplugged;
  const { signal, stop } = deadline(PROBE_MS);
  let reachable = true;
  try {
    await device().send({ method: 'HEAD', url: `https://${host}/api/`, headers: {}, signal, anyAnswer: true });
  } catch {
    reachable = false;
  }
  stop();
  // A sign-in or its end may have named another host meanwhile.
  if (host === mainHost()) markReach(reachable);
  return reachable;
}

/** A television has no line for some seconds after standby: what fails for want of one is asked again once it is there. */
export async function onceOnline<Answer>(ask: () => Promise<Answer>): Promise<Answer> {
  try {
    return await ask();
  } catch (fault) {
    if (fault instanceof WireFault || (await probeReach())) throw fault;
  }
  await new Promise<void>((done) => {
    const leave = watchReach(() => {
      if (unplugged) return;
      leave();
      done();
    });
  });
  return ask();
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

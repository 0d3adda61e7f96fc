import * as z from 'zod/mini';
import { dropTokenMembers, isUnplugged, watchReach } from '@/foundation';
import { unpluggedProbeDelay } from '../query/reach-wiring';
import { wallTimers } from '../query/timers';
import { keepLexicon } from './kept-setup';
import { backendRoute } from './member-backend';
import type { MemberKit } from './member-kit';

/** True when new texts were stored. */
export async function refreshPassLexicon(kit: MemberKit): Promise<boolean> {
  const url = backendRoute(kit, 'translations');
  if (!url) return false;
  const reply = await kit.agent.fetchUrl({
    method: 'GET',
    url,
    quiet: true,
    wire: z.looseObject({ translations: z.nullish(z.record(z.string(), z.unknown())) }),
  });
  const translations = dropTokenMembers(reply.translations ?? {});
  if (Object.keys(translations).length === 0) return false;
  await keepLexicon(kit, translations);
  return true;
}

/**
 * The same for a pass that opens. Texts that can't be had now are asked for again, with growing pauses and as soon as
 * the service is back: at a first sign-in there are no older ones, and screens would show bare keys.
 */
export async function pullPassTexts(kit: MemberKit): Promise<boolean> {
  try {
    return await refreshPassLexicon(kit);
  } catch {
    askAgain(kit);
    return false;
  }
}

function askAgain(kit: MemberKit): void {
  const closings = kit.ledger.passClosings();
  let tries = 0;
  let asking = false;
  let timer: unknown = null;
  const wait = () => {
    timer = wallTimers.set(() => void ask(), unpluggedProbeDelay(tries));
    tries += 1;
  };

  async function ask(): Promise<void> {
    if (asking) return;
    asking = true;
    wallTimers.clear(timer);
    const failed =
      kit.ledger.passClosings() === closings &&
      (await refreshPassLexicon(kit).then(
        () => false,
        () => true,
      ));
    asking = false;
    if (failed) wait();
    else leave();
  }

  const leave = watchReach(() => {
    if (!isUnplugged()) void ask();
  });
  wait();
}

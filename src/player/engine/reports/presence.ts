import { useEffect } from 'react';
import { endpointFor, useLatest, type WireAgent } from '@/foundation';
import { useDeps } from '@/state';

export const PRESENCE_EVERY_MS = 900_000;
const PRESENCE_ROUTE = 'zerznhxac8';

/** Tells the service that a playback runs. */
export async function sendPresence(agent: WireAgent): Promise<void> {
  await agent.pushItem({ route: endpointFor(PRESENCE_ROUTE), method: 'GET' });
}

export function presenceTimer(
  send: () => Promise<void>,
  everyMs: number = PRESENCE_EVERY_MS,
  due: () => boolean = () => true,
): () => void {
  const timer = setInterval(() => {
    // A lost ping is made good by the next one.
    if (due()) void send().catch(() => {});
  }, everyMs);
  return () => clearInterval(timer);
}

export function presenceDue(inFront: boolean, offScreen: boolean): boolean {
  return inFront || offScreen;
}

export function usePresencePing(enabled: boolean, due: () => boolean): void {
  const { client } = useDeps();
  const newest = useLatest(due);
  useEffect(() => {
    if (enabled)
      return presenceTimer(
        () => sendPresence(client),
        PRESENCE_EVERY_MS,
        () => newest.current(),
      );
  }, [enabled, client, newest]);
}

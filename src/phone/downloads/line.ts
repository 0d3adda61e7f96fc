import { isUnplugged, probeReach, watchReach } from '@/foundation';

const LOOK_AGAIN_MS = 15_000;

/** Ends with the next news of the line, after a while, or when nobody waits any more. */
function nextNews(signal: AbortSignal): Promise<void> {
  return new Promise((resolve) => {
    const end = () => {
      clearTimeout(timer);
      leave();
      signal.removeEventListener('abort', end);
      resolve();
    };
    const timer = setTimeout(end, LOOK_AGAIN_MS);
    const leave = watchReach(end);
    signal.addEventListener('abort', end);
    if (signal.aborted) end();
  });
}

/** Ends as soon as the service can be reached, or when nobody waits any more. */
export async function untilLine(signal: AbortSignal): Promise<void> {
  while (!signal.aborted && (isUnplugged() || !(await probeReach()))) await nextNews(signal);
}

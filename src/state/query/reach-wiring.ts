import { type AppStateSource, watchAppState } from './app-state';
import { focusManager, onlineManager, type QueryClient } from './cache';
import { wallTimers } from './timers';

const FIRST_PROBE_MS = 3000;
const LONGEST_PROBE_MS = 60_000;

export interface ReachHooks {
  isOffline: () => boolean;
  /** Listens to changes of reachability. */
  admit: (listener: () => void) => () => void;
  appState: AppStateSource;
}

/** Tries watched queries that failed, or that wait for their retry, again now. */
export async function retryFailedQueries(client: QueryClient): Promise<void> {
  const failed = new Set(
    client.getQueryCache().findAll({
      type: 'active',
      predicate: (query) => {
        const { status, fetchStatus, fetchFailureCount } = query.state;
        return fetchFailureCount > 0 && (status === 'error' || fetchStatus !== 'idle') && !query.isStatic();
      },
    }),
  );
  if (failed.size === 0) return;
  const theirs = { predicate: (query: unknown) => failed.has(query as never) };
  // Both in one go, so that no screen sees the moment between.
  void client.cancelQueries(theirs);
  await client.refetchQueries(theirs, { cancelRefetch: false });
}

/** Tells the query cache when the device is reachable and when the application is in front. */
export function attachQueryReach(client: QueryClient, { isOffline, admit, appState }: ReachHooks): () => void {
  onlineManager.setEventListener((setOnline) => {
    const tell = () => setOnline(!isOffline());
    tell();
    return admit(tell);
  });
  focusManager.setEventListener((setFocused) => watchAppState(appState, (state) => setFocused(state === 'active')));
  const retryWhen = (ready: boolean) => {
    if (ready) void retryFailedQueries(client);
  };
  const leaveOnline = onlineManager.subscribe(retryWhen);
  const leaveFocus = focusManager.subscribe((focused) => retryWhen(focused && onlineManager.isOnline()));
  return () => {
    leaveOnline();
    leaveFocus();
    onlineManager.setEventListener(() => undefined);
    focusManager.setEventListener(() => undefined);
  };
}

/** The pause before a probe, after so many failed ones in a row. */
export function unpluggedProbeDelay(tries: number): number {
  return Math.min(FIRST_PROBE_MS * 2 ** Math.max(0, Math.trunc(tries)), LONGEST_PROBE_MS);
}

/** Looks for the service while the device is offline and the application is in front. */
export function attachUnpluggedProbe({
  isOffline,
  admit,
  appState,
  probe,
  timers = wallTimers,
}: ReachHooks & { probe: () => Promise<boolean>; timers?: typeof wallTimers }): () => void {
  let tries = 0;
  let wait: unknown = null;
  let asking = false;
  let closed = false;
  let front = (appState.currentState ?? 'active') === 'active';

  function arm(): void {
    if (wait !== null || asking || closed || !front || !isOffline()) return;
    wait = timers.set(() => void ask(), unpluggedProbeDelay(tries));
  }

  function disarm(): void {
    if (wait !== null) timers.clear(wait);
    wait = null;
  }

  async function ask(): Promise<void> {
    wait = null;
    asking = true;
    const reached = await probe().catch(() => false);
    asking = false;
    tries = reached ? 0 : tries + 1;
    arm();
  }

  const leaveReach = admit(() => {
    if (isOffline()) return arm();
    disarm();
    tries = 0;
  });
  const leaveState = watchAppState(appState, (state) => {
    front = state === 'active';
    if (!front) return disarm();
    tries = 0;
    arm();
  });
  arm();
  return () => {
    closed = true;
    disarm();
    leaveReach();
    leaveState();
  };
}

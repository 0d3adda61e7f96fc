import { useCallback, useEffect, useMemo } from 'react';
import { useLatest } from '@/foundation';
import { useActiveViewer, useApiAgent, useDeps, useQueryClient, useResend, type VisitLedger } from '@/state';
import { settingsPayload } from './drafts';
import { rosterQuery, rosterSettings, useStoreViewerSettings } from './queries';
import { type SettingsLine, type SettingsOwner, settingsDesk } from './settings-desk';

/** From the last change to its write. */
const SAVE_MS = 600;

function accountOf(session: VisitLedger): string | null {
  const { pass } = session.snapshot();
  return pass && `${pass.hosts.mainApi}|${pass.username}`;
}

/** The active viewer as the one to whom settings belong; the same record as long as it is the same viewer. */
export function useSettingsOwner(): SettingsOwner | null {
  const { viewer } = useActiveViewer();
  const account = accountOf(useDeps().session);
  return useMemo(() => (viewer === null || account === null ? null : { account, viewer }), [viewer, account]);
}

/** Reads the roster anew and writes through the service. */
export function useSettingsLine(): SettingsLine {
  const { session } = useDeps();
  const agent = useApiAgent();
  const cache = useQueryClient();
  const store = useLatest(useStoreViewerSettings().mutateAsync);
  return useMemo(
    () => ({
      account: () => accountOf(session),
      read: async (viewer) => rosterSettings(await cache.fetchQuery({ ...rosterQuery(agent), staleTime: 0 }), viewer),
      send: async (number, settings, before) => {
        await store.current({ number, body: settingsPayload(settings) });
        // The lists hold other titles now. The next write doesn't wait until every one of them has come anew.
        if (settings.audioFilter !== before.audioFilter) void cache.invalidateQueries();
      },
    }),
    [session, agent, cache, store],
  );
}

/** Tells the service whether a viewer, the active one unless named, listens by language only; its lists then follow. */
export function useAudioFilterMirror(): (on: boolean, viewer?: number) => void {
  const owner = useSettingsOwner();
  return useCallback(
    (on, viewer = owner?.viewer) => {
      if (owner && viewer !== undefined) settingsDesk.change({ ...owner, viewer }, { audioFilter: on });
    },
    [owner],
  );
}

/** Sends what was changed, and goes on until the service has taken it. */
export function useSettingsDelivery(): void {
  const line = useSettingsLine();
  const send = useResend(() => settingsDesk.deliver(line));
  useEffect(() => settingsDesk.watch(() => send(SAVE_MS)), [send]);
}

import { useCallback, useMemo } from 'react';
import { useLatest } from '@/foundation';
import { useActiveViewer, useApiAgent, useDeps, useQueryClient, type VisitLedger } from '@/state';
import { settingsPayload } from './drafts';
import { rosterQuery, rosterSettings, useStoreViewerSettings } from './queries';
import { type SettingsLine, type SettingsOwner, settingsDesk } from './settings-desk';

function visitOf(session: VisitLedger): string | null {
  const { pass } = session.snapshot();
  return pass && `${session.passClosings()}|${pass.hosts.mainApi}|${pass.username}`;
}

/** The active viewer as the one to whom settings belong; the same record as long as it is the same viewer. */
export function useSettingsOwner(): SettingsOwner | null {
  const { viewer } = useActiveViewer();
  const visit = visitOf(useDeps().session);
  return useMemo(() => (viewer === null || visit === null ? null : { visit, viewer }), [viewer, visit]);
}

/** Reads the roster's copy, also an old one, and writes through the service. */
export function useSettingsLine(): SettingsLine {
  const { session } = useDeps();
  const agent = useApiAgent();
  const cache = useQueryClient();
  const store = useLatest(useStoreViewerSettings().mutateAsync);
  return useMemo(
    () => ({
      visit: () => visitOf(session),
      read: async (viewer) => {
        const query = rosterQuery(agent);
        const roster = await cache.ensureQueryData(query);
        return {
          settings: rosterSettings(roster, viewer),
          at: cache.getQueryState(query.queryKey)?.dataUpdatedAt ?? 0,
        };
      },
      send: (number, change, settings) => store.current({ number, body: settingsPayload(change, settings) }),
    }),
    [session, agent, cache, store],
  );
}

/** Tells the service whether the viewer listens by language only; its lists then follow. */
export function useAudioFilterMirror(): (on: boolean) => void {
  const cache = useQueryClient();
  const line = useSettingsLine();
  const owner = useSettingsOwner();
  return useCallback(
    (on) => {
      if (!owner) return;
      const send: SettingsLine['send'] = async (...change) => {
        await line.send(...change);
        // The next write doesn't wait until every list has come anew.
        void cache.invalidateQueries();
      };
      void settingsDesk.audioFilter(owner, on, { ...line, send });
    },
    [cache, line, owner],
  );
}

import { useEffect, useRef } from 'react';
import { LAUNCH_POLL_MS, roamPrefs, useActiveViewer, useDeps, useRoamViewer, watchLaunch } from '@/state';
import { stationsByIdsQuery } from './queries';
import type { Station } from './records.types';

/** Plays the viewer's launch station once after the start, as soon as nothing holds the screen. */
export function useLaunchAtStart(host: { held: boolean; settling: boolean; play: (station: Station) => void }): void {
  const { client, queryClient } = useDeps();
  const { viewer } = useActiveViewer();
  const { ready } = useRoamViewer();
  const latest = useRef({ ...host, viewer, ready });
  latest.current = { ...host, viewer, ready };
  useEffect(
    () =>
      watchLaunch<Station>({
        read: () => {
          const { held, settling, ready } = latest.current;
          return { stationId: roamPrefs.viewer().launchStation, ready, held, settling };
        },
        now: () => Date.now(),
        later: (callback) => {
          const timer = setTimeout(callback, LAUNCH_POLL_MS);
          return () => clearTimeout(timer);
        },
        find: (id) => queryClient.fetchQuery(stationsByIdsQuery(client, latest.current.viewer, [id])),
        play: (station) => latest.current.play(station),
      }),
    [client, queryClient],
  );
}

import { useCallback } from 'react';
import type { PlayableStation, Station } from '@/features/stations/records.types';
import { useLatest } from '@/foundation';

/** Plays a station, with the stations through which the viewer can then zap. */
export type PlayStation = (station: PlayableStation, dialIds?: readonly string[]) => void;

/** The press of a list's cards. It stays the same, so that no card is drawn again when the list grows. */
export function useListPlay(play: PlayStation, stations: readonly Station[]): (station: Station) => void {
  const latest = useLatest({ play, stations });
  return useCallback(
    (station) =>
      latest.current.play(
        station,
        latest.current.stations.map(({ id }) => id),
      ),
    [latest],
  );
}

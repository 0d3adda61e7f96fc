import { useCallback } from 'react';
import { distinctById, useLatest } from '@/foundation';
import type { PlayableStation, Station } from '../records.types';

/** Plays a station, with the stations through which the viewer can then zap. */
export type PlayStation = (station: PlayableStation, dialIds?: readonly string[]) => void;

/** The press of a list's cards. It stays the same, so that no card is drawn again when the list grows. */
export function useListPlay(play: PlayStation, stations: readonly Station[]): (station: Station) => void {
  const latest = useLatest({ play, stations });
  return useCallback(
    (station) =>
      latest.current.play(
        station,
        distinctById(latest.current.stations).map(({ id }) => id),
      ),
    [latest],
  );
}

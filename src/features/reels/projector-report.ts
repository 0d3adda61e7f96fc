import { useMemo } from 'react';
import type { Showing } from '@/player/engine/showing.types';
import { useQueryClient } from '@/state';
import { type PositionReport, showingLog } from './position-log';
import { useShowingLog } from './showing-log';
import { settleWatch, useReelsWire } from './state';

/** What the player calls with the position of a film or a chapter; nothing for other showings. */
export function useProjectorReport(showing: Showing): PositionReport | undefined {
  const { speaker, viewer } = useReelsWire();
  const cache = useQueryClient();
  const log = useMemo(
    () => showingLog(showing, speaker, cache, viewer, (title) => settleWatch(cache, title.kind, title.id)),
    [showing, speaker, cache, viewer],
  );
  return useShowingLog(log);
}

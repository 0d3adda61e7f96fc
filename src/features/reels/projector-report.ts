import { useMemo } from 'react';
import type { ShowingReport } from '@/player/engine/playback.types';
import type { Showing } from '@/player/engine/showing.types';
import { useDeps, useQueryClient } from '@/state';
import { detailKey, detailScope } from './detail-queries';
import { keepPlaces, secondsAt } from './late-places';
import { savedShowing, showingLog } from './position-log';
import type { TitleRecord } from './records.types';
import { useShowingLog } from './showing-log';
import { settleWatch, useReelsWire } from './state';

/** What the player calls with the position of a film or a chapter; nothing for other showings. */
export function useProjectorReport(showing: Showing): ShowingReport | undefined {
  const { speaker, viewer } = useReelsWire();
  const cache = useQueryClient();
  const holder = useDeps().session.snapshot().pass?.username ?? '';
  const log = useMemo(() => {
    const title = savedShowing(showing);
    const detail = title && cache.getQueryData<TitleRecord>(detailKey(title.kind, viewer, title.id));
    const chapter = showing.kind === 'chapter' ? showing : null;
    const { save, waits, further } = keepPlaces(speaker, { holder, viewer }, secondsAt(detail, chapter));
    const { report, closed } = showingLog(showing, save, cache, viewer, ({ kind, id }) => {
      // Only this device knows where the viewer is: a record that is read now would undo it.
      if (waits(id, chapter)) return;
      settleWatch(cache, kind, id);
      // The next press on "Play" has the newest record at hand.
      void cache.refetchQueries({ queryKey: detailScope(kind, id), type: 'active' });
    });
    if (!report || !title) return { closed };
    return { report: Object.assign(report, { further: () => further(title.id, chapter) }), closed };
  }, [showing, speaker, cache, viewer, holder]);
  return useShowingLog(log);
}

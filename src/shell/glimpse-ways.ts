import {
  type GlimpseDoors,
  glimpseDetailsTap,
  pressGlimpseWatch,
  showGlimpse,
  watchDesk,
} from '@/features/glimpses/taps';
import type { Glimpse } from '@/features/glimpses/wire';
import { reelPlayTarget, sagaPlayTarget } from '@/features/reels/play-targets';
import { chapterShowing, detailRoute, projectorRoute } from '@/features/reels/title-routes';
import type { HostWays } from './host-ways';

const DOORS: GlimpseDoors = {
  reel: ({ id, title, backdropUrl }, reel) => {
    const startAt = (reel && reelPlayTarget(reel).seconds) ?? undefined;
    return projectorRoute({ kind: 'reel', reelId: id, title, backdropUrl, startAt });
  },
  saga: (saga) => {
    const target = sagaPlayTarget(saga);
    return target && projectorRoute(chapterShowing(saga, target.arc, target.chapter, target.seconds));
  },
  detail: detailRoute,
};

/** Where a trailer leads: to its film, to the chapter that is next, or to the title's page. */
export function glimpseWays(host: Pick<HostWays, 'push' | 'titles'>) {
  const desk = watchDesk();
  return {
    onShown: (glimpse: Glimpse | null) => {
      showGlimpse(desk, glimpse);
      if (glimpse) host.titles().prefetch(glimpse);
    },
    onWatch: (glimpse: Glimpse) =>
      // A title that can't be looked up leaves the trailer as it is.
      void pressGlimpseWatch(glimpse, { desk, lookups: host.titles(), doors: DOORS, go: host.push, fail: () => {} }),
    onDetails: (glimpse: Glimpse) => host.push(glimpseDetailsTap(glimpse, DOORS)),
  };
}

import { memo, type RefObject, Suspense, useCallback } from 'react';
import { StyleSheet, View } from 'react-native';
import { brandLogo } from '@/assets';
import { device } from '@/device';
import { useProjectorReport } from '@/features/reels/projector-report';
import type { Chapter } from '@/features/reels/records.types';
import { useChapterNeighbours } from '@/features/reels/use-chapter-neighbours';
import type { LoungeRoute } from '@/features/routes.types';
import { useListedShowing } from '@/features/stations/showings';
import { fewPlayers } from '@/foundation';
import { anchorPhotoUrl, LogoPhoto, Spinner } from '@/kit';
import { type BackGuard, FOLD_RAIL, type FoldHeaderArgs, LoungeLoading } from '@/lounge';
import type { Showing } from '@/player/engine/showing.types';
import { usePassLogo } from '@/state';
import { Late, latePage } from '../late-page';

const reelsLoungePage = latePage(() => import('@/features/reels/screens/section-page'));
const reelDetailPage = latePage(() => import('@/features/reels/screens/reel-detail-page'));
const sagaDetailPage = latePage(() => import('@/features/reels/screens/saga-detail-page'));
const chaptersPage = latePage(() => import('@/features/reels/screens/chapters-page'));
const reelsGridPage = latePage(() => import('@/features/reels/screens/grid-page'));
const projectorPage = latePage(() => import('@/player/screens/projector-page'));

// The first section is on its way while the host is still being drawn.
reelsLoungePage.warm();

/** Loads what the next presses will need, so that a pressed card shows its page in the next frame. */
export function warmPages(): void {
  for (const page of [reelDetailPage, sagaDetailPage, chaptersPage, projectorPage]) page.warm();
  device().video.warmUp?.();
}

type GuardHolder = RefObject<BackGuard['current']>;
type OpenDetail = (kind: 'reel' | 'saga', id: string) => void;

const EMPTY_GUARD: GuardHolder = { current: null };
const nothing = () => {};

/** Like every page here it is drawn anew for what it is given, and not for each route that opens above it. */
export const LoungeReelsSlot = memo(function LoungeReelsSlot({
  backGuard,
  onNested,
  onOpen,
}: {
  /** Given only while the section is shown. */
  backGuard: GuardHolder | null;
  onNested: ((nested: boolean) => void) | null;
  onOpen: OpenDetail;
}) {
  return (
    <Suspense fallback={<Spinner />}>
      <Late
        page={reelsLoungePage}
        onOpen={onOpen}
        backGuard={backGuard ?? EMPTY_GUARD}
        onNested={onNested ?? nothing}
        limited={fewPlayers()}
      />
    </Suspense>
  );
});

export const LoungeRouteSlot = memo(function LoungeRouteSlot({
  route,
  onOpen,
  onPlay,
  onMoreChapters,
  onBack,
}: {
  route: LoungeRoute;
  onOpen: OpenDetail;
  onPlay: (showing: Showing) => void;
  onMoreChapters: (sagaId: string) => void;
  onBack: () => void;
}) {
  const page = () => {
    switch (route.name) {
      case 'reel':
        return <Late page={reelDetailPage} id={route.id} onPlay={onPlay} onBack={onBack} />;
      case 'saga':
        return (
          <Late page={sagaDetailPage} id={route.id} onPlay={onPlay} onMoreChapters={onMoreChapters} onBack={onBack} />
        );
      case 'chapters':
        return <Late page={chaptersPage} sagaId={route.sagaId} onPlay={onPlay} onBack={onBack} />;
      case 'reels-grid':
        return <Late page={reelsGridPage} kind={route.kind} categoryId={route.categoryId} onOpen={onOpen} />;
      default:
        // The routes of later features are pushed by their own screens.
        return null;
    }
  };
  // Focus waits on the page: on the rail it would unfold it.
  return <Suspense fallback={<LoungeLoading />}>{page()}</Suspense>;
});

const subtitleOf = (chapter: Chapter) => chapter.title || null;

export const LoungeProjectorSlot = memo(function LoungeProjectorSlot({
  showing,
  backGuard,
  onClose,
  onShowing,
}: {
  showing: Showing;
  backGuard: GuardHolder;
  onClose: (showing: Showing) => void;
  onShowing: (showing: Showing, next: Showing) => void;
}) {
  const listed = useListedShowing(showing);
  const report = useProjectorReport(showing);
  const neighbours = useChapterNeighbours(showing, subtitleOf);
  // The host compares showings by identity, so it gets its route's own record back.
  const close = useCallback(() => onClose(showing), [onClose, showing]);
  const next = useCallback((following: Showing) => onShowing(showing, following), [onShowing, showing]);
  return (
    <Suspense fallback={<Spinner />}>
      <Late
        page={projectorPage}
        showing={listed}
        report={report ?? null}
        backGuard={backGuard}
        onClose={close}
        neighbours={neighbours}
        onShowing={next}
      />
    </Suspense>
  );
});

/** The brand's mark at the head of the rail. */
export function LoungeViewerBadgeSlot({ open }: FoldHeaderArgs) {
  const logo = anchorPhotoUrl(usePassLogo(open ? 'large' : 'small'));
  return (
    <View style={styles.mark}>
      <LogoPhoto source={logo ? { uri: logo } : brandLogo} style={open ? FOLD_RAIL.markOpen : FOLD_RAIL.markShut} />
    </View>
  );
}

const styles = StyleSheet.create({ mark: { alignItems: 'center', marginBottom: FOLD_RAIL.markGap } });

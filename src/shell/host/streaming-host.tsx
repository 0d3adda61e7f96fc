import { useCallback, useEffect, useMemo, useRef, useState } from 'react';
import { AppState, BackHandler, StyleSheet, TVFocusGuideView, useTVEventHandler, View } from 'react-native';
import { LoungePrefsSlot } from '@/features/account';
import { useDevView, useDevViewFollow } from '@/features/diagnostics';
import { chaptersRoute, detailRoute, projectorRoute, useReelsWarmup } from '@/features/reels';
import type { LoungeRoute, RailKey } from '@/features/routes.types';
import { ViewerGatePage } from '@/features/viewers';
import { fewPlayers, i18n, openDevLogLayer, useTexts } from '@/foundation';
import {
  ApproveModalHost,
  backAnsweredApprove,
  FocusPrimingContext,
  hasOpenModal,
  requestApprove,
  UnpluggedBanner,
  useApproveOpen,
} from '@/kit';
import {
  type BackFunction,
  coveredBelowTop,
  type FocusNode,
  LoungeCoverScope,
  type LoungeSpots,
  loungeLayerUp,
  nudgeLoungeFocus,
  type SpotPlace,
} from '@/lounge';
// The files themselves: the rest of the player loads when it is first opened.
import { useShowingPrefetch } from '@/player/engine/play-link';
import { ProjectorSession } from '@/player/engine/session';
import { showingKey } from '@/player/engine/showing';
import type { Showing } from '@/player/engine/showing.types';
import { useActiveViewer, useRoamPrefsSync, useUnpluggedBanner } from '@/state';
import { BackChain, type BackStep, doubledBack, passBackPlan, passTakesBack, raillessSection } from './back-plan';
import { dialogReturn, FocusRescue, NO_DIALOG, primesContent, RESCUE_TRIES_MS, watchDialog } from './focus-rescue';
import {
  dropKept,
  KeptSection,
  keepsSection,
  keptFor,
  keptStart,
  RailSpot,
  resetKept,
  sectionsKept,
} from './kept-sections';
import { type FocusMove, PassRailShell } from './rail-shell';
import {
  type LoungeStack,
  loungeRouteKey,
  popRoute,
  popRouteIf,
  pushLoungeRoute,
  railOpensDevLogs,
  railShown,
  routesFor,
  swapRouteIf,
} from './route-stack';
import { RAIL_ROWS, START_SECTION } from './sections';
import { LoungeProjectorSlot, LoungeReelsSlot, LoungeRouteSlot, LoungeViewerBadgeSlot, warmPages } from './shell-slots';
import { PassLoungeStartup } from './start-effects';

const LEAVE_COPY = { title: 'q45ag2z8', approve: 'qfpilfan', abort: 'qg04bcqo' } as const;
/** The first screen has its requests and its pictures by then. */
const WARM_PAGES_MS = 1500;

/** The whole television experience of a signed-in pass. */
export default function PassLoungeHost({ onSignout }: { onSignout: () => void }) {
  const { viewer, setActiveViewer } = useActiveViewer();
  const banner = useUnpluggedBanner();
  useRoamPrefsSync(AppState);
  useDevViewFollow();
  return (
    <View style={styles.fill}>
      {viewer === null ? (
        <ViewerGatePage onChosen={setActiveViewer} onSignout={onSignout} />
      ) : (
        <ViewerHost viewer={viewer} onSignout={onSignout} />
      )}
      <ApproveModalHost />
      <UnpluggedBanner state={banner} />
    </View>
  );
}

function ViewerHost({ viewer, onSignout }: { viewer: number; onSignout: () => void }) {
  // Texts in another language are another set of sections.
  useTexts();
  const developer = useDevView();
  const [active, setActive] = useState<RailKey>(START_SECTION);
  const [stack, setStack] = useState<LoungeStack>({ viewer, routes: [] });
  const [kept, setKept] = useState(() => keptStart(START_SECTION));
  const [keepCount] = useState(() => sectionsKept(fewPlayers()));
  const resetKey = `${viewer}|${i18n.language}`;
  const [keptKey, setKeptKey] = useState(resetKey);
  const [watch, setWatch] = useState(NO_DIALOG);

  const routes = routesFor(stack, viewer);
  const top = routes.at(-1);
  const showing = top?.name === 'projector' ? top.showing : null;
  const away = showing !== null || top?.name === 'multiview';
  const railHidden = raillessSection(active) && routes.length === 0;
  const dialogOpen = useApproveOpen();

  // Kept during the draw, so that no frame shows the sections of another viewer or language.
  if (keptKey !== resetKey) {
    setKeptKey(resetKey);
    setKept(resetKept(kept));
  } else {
    const next = keptFor(kept, active, keepsSection, keepCount);
    if (next !== kept) setKept(next);
  }

  const pageGuard = useRef<BackFunction | null>(null);
  const playerGuard = useRef<BackFunction | null>(null);
  const contentFocus = useRef<FocusMove | null>(null);
  const railRestore = useRef<FocusMove | null>(null);
  const tabsNode = useRef<FocusNode | null>(null);
  const railNode = useRef<FocusNode | null>(null);
  const spot = useRef<SpotPlace>('content');
  const nested = useRef(false);
  const lastBack = useRef<number | null>(null);
  const [railSpot] = useState(() => new RailSpot());
  const [chain] = useState(() => new BackChain());
  const [rescue] = useState(() => new FocusRescue());
  const tries = useRef<ReturnType<typeof setTimeout>[]>([]);
  /** What a press reads: the latest, without waiting for a draw. */
  const now = useRef({ viewer, active, stack, away });
  now.current = { viewer, active, stack, away };

  const spots = useMemo<LoungeSpots>(
    () => ({
      tabs: (node) => {
        tabsNode.current = node;
      },
      spot: (place) => {
        spot.current = place;
        railSpot.set(place === 'rail');
      },
    }),
    [railSpot],
  );
  useEffect(() => {
    if (railHidden) spots.spot('content');
  }, [railHidden, spots]);
  const onNested = useCallback((next: boolean) => {
    nested.current = next;
  }, []);

  const armRescue = useCallback(() => {
    rescue.arm('guarded', Date.now());
    for (const timer of tries.current) clearTimeout(timer);
    tries.current = RESCUE_TRIES_MS.map((ms) =>
      setTimeout(() => {
        if (!now.current.away) rescue.take(contentFocus.current, spot.current, Date.now())?.();
      }, ms),
    );
  }, [rescue]);
  useEffect(
    () => () => {
      for (const timer of tries.current) clearTimeout(timer);
    },
    [],
  );

  const returning = useRef(false);
  // After the effects of what lies below: by then it offers the card that the viewer came from. Left to the page's own
  // memory, focus would first stand a quarter of a second elsewhere.
  // biome-ignore lint/correctness/useExhaustiveDependencies: it is the change of routes that counts
  useEffect(() => {
    if (returning.current) contentFocus.current?.();
    returning.current = false;
  }, [routes]);

  const prefetch = useShowingPrefetch();
  const change = useCallback((step: (stack: LoungeStack, viewer: number) => LoungeStack) => {
    const after = step(now.current.stack, now.current.viewer);
    // Another press can come before the next draw.
    now.current = { ...now.current, stack: after };
    setStack(after);
  }, []);
  const pushLounge = useCallback(
    (route: LoungeRoute) => {
      if (route.name === 'projector') prefetch(route.showing);
      change((before, owner) => pushLoungeRoute(before, owner, route));
    },
    [change, prefetch],
  );
  const leavePage = useCallback(() => {
    returning.current = true;
    armRescue();
    change(popRoute);
  }, [armRescue, change]);
  const closeProjector = useCallback(
    (closed: Showing) => {
      returning.current = true;
      armRescue();
      change((before, owner) =>
        popRouteIf(before, owner, (route) => route.name === 'projector' && route.showing === closed),
      );
    },
    [armRescue, change],
  );
  const swapShowing = useCallback(
    (old: Showing, next: Showing) => {
      prefetch(next);
      change((before, owner) =>
        swapRouteIf(
          before,
          owner,
          (route) => route.name === 'projector' && route.showing === old,
          projectorRoute(next),
        ),
      );
    },
    [change, prefetch],
  );
  const openDetail = useCallback(
    (kind: 'reel' | 'saga', id: string) => pushLounge(detailRoute(kind, id)),
    [pushLounge],
  );
  const play = useCallback((next: Showing) => pushLounge(projectorRoute(next)), [pushLounge]);
  const moreChapters = useCallback((sagaId: string) => pushLounge(chaptersRoute(sagaId)), [pushLounge]);

  const landRail = useCallback(
    (key: RailKey) => {
      if (railOpensDevLogs(key)) {
        openDevLogLayer();
        return;
      }
      const leaving = now.current.active;
      if (leaving !== key && nested.current && loungeLayerUp()) setKept((before) => dropKept(before, leaving));
      change((_, owner) => ({ viewer: owner, routes: [] }));
      setActive(key);
    },
    [change],
  );

  const askLeave = useCallback(() => {
    requestApprove({
      title: i18n.t(LEAVE_COPY.title),
      approveLabel: i18n.t(LEAVE_COPY.approve),
      abortLabel: i18n.t(LEAVE_COPY.abort),
      approveFirst: true,
      onApprove: () => BackHandler.exitApp(),
      onCancel: () => {
        lastBack.current = Date.now();
      },
    });
  }, []);

  useEffect(() => {
    /** Answers whether the step is done. */
    const carryOut = (step: BackStep): boolean => {
      switch (step) {
        case 'projector':
          return playerGuard.current?.() ?? false;
        case 'page':
          return pageGuard.current?.() ?? false;
        case 'multiview':
          return false;
        case 'to-content':
          return contentFocus.current?.() ?? false;
        case 'pop':
          leavePage();
          return true;
        case 'to-tabs':
          nudgeLoungeFocus(tabsNode.current);
          return true;
        case 'to-rail':
          nudgeLoungeFocus(railNode.current);
          return true;
        case 'to-hub':
          setActive(START_SECTION);
          return true;
        case 'ask-leave':
          askLeave();
          return true;
      }
    };
    const stepBack = () => {
      const time = Date.now();
      if (doubledBack(lastBack.current, time)) return;
      lastBack.current = time;
      const open = routesFor(now.current.stack, now.current.viewer);
      const plan = passBackPlan({
        routes: open.length,
        projectorOnTop: open.at(-1)?.name === 'projector',
        multiviewOnTop: open.at(-1)?.name === 'multiview',
        spot: chain.spot(spot.current, time),
        pageNested: nested.current,
        hasTabs: tabsNode.current !== null,
        railless: raillessSection(now.current.active),
      });
      const done = plan.find(carryOut);
      if (done) chain.ran(done, time);
    };
    const listener = BackHandler.addEventListener('hardwareBackPress', () => {
      const takes = passTakesBack({
        nested: true,
        layerUp: loungeLayerUp(),
        modalOpen: hasOpenModal(),
        backAnswered: backAnsweredApprove(),
      });
      if (takes) stepBack();
      // A press that belongs to a dialog or a layer ends here: unhandled, it would leave the application.
      return true;
    });
    return () => listener.remove();
  }, [askLeave, chain, leavePage]);

  const poke = useReelsWarmup(active === 'hub' && routes.length === 0);
  useTVEventHandler(({ eventType, eventKeyAction }) => {
    chain.remoteKey(eventType, eventKeyAction);
    rescue.remoteKey(eventType, eventKeyAction);
    poke();
  });

  const elsewhere = away || loungeLayerUp();
  const nextWatch = watchDialog(watch, dialogOpen, chain.spot(spot.current, Date.now()), elsewhere);
  if (nextWatch !== watch) setWatch(nextWatch);
  const lastWatch = useRef(watch);
  useEffect(() => {
    const place = dialogReturn(lastWatch.current, watch, now.current.away || loungeLayerUp());
    lastWatch.current = watch;
    if (place === 'rail') {
      if (railRestore.current?.()) chain.pulled('rail', Date.now());
    } else if (place === 'tabs' && tabsNode.current) {
      nudgeLoungeFocus(tabsNode.current);
      chain.pulled('tabs', Date.now());
    } else if (place !== null) {
      // What had focus before the dialog has it again, wherever the system put it when the dialog went.
      contentFocus.current?.();
      armRescue();
    }
  }, [watch, chain, armRescue]);

  useEffect(() => {
    const timer = setTimeout(warmPages, WARM_PAGES_MS);
    return () => clearTimeout(timer);
  }, []);

  const section = (key: RailKey) => {
    const shown = key === active;
    if (key === 'reels') {
      return (
        <LoungeReelsSlot backGuard={shown ? pageGuard : null} onNested={shown ? onNested : null} onOpen={openDetail} />
      );
    }
    return key === 'prefs' ? <LoungePrefsSlot onSignout={onSignout} /> : null;
  };
  const rows = useMemo(() => RAIL_ROWS.filter(({ key }) => railShown(key, developer)), [developer]);
  const keepRail = useCallback((node: FocusNode | null) => {
    railNode.current = node;
  }, []);

  return (
    <>
      <PassLoungeStartup
        active={active}
        held={top?.name === 'multiview'}
        settling={false}
        land={landRail}
        push={pushLounge}
      />
      <PassRailShell
        rows={rows}
        active={active}
        onSelect={landRail}
        header={LoungeViewerBadgeSlot}
        spots={spots}
        railFocusRef={keepRail}
        railHidden={railHidden}
        railAway={away}
        dialogOpen={dialogOpen}
        contentFocus={contentFocus}
        railRestore={railRestore}
      >
        <FocusPrimingContext.Provider value={primesContent(watch)}>
          {kept.drawn.map((key) => (
            // Nothing of another viewer's state stays.
            <KeptSection key={`${viewer}|${key}`} shown={key === active} covered={routes.length > 0} rail={railSpot}>
              {section(key)}
            </KeptSection>
          ))}
          {routes.map((route, index) =>
            route.name === 'projector' ? null : (
              <View
                key={`${viewer}|${loungeRouteKey(route, index, showingKey)}`}
                collapsable={false}
                style={index === routes.length - 1 ? styles.fill : styles.hidden}
              >
                <LoungeCoverScope covered={coveredBelowTop(index, routes.length)} landed>
                  <LoungeRouteSlot
                    route={route}
                    onOpen={openDetail}
                    onPlay={play}
                    onMoreChapters={moreChapters}
                    onBack={leavePage}
                  />
                </LoungeCoverScope>
              </View>
            ),
          )}
        </FocusPrimingContext.Provider>
      </PassRailShell>
      {top && showing ? (
        <TVFocusGuideView trapFocusUp trapFocusDown trapFocusLeft trapFocusRight style={styles.overlay}>
          <ProjectorSession>
            <LoungeProjectorSlot
              key={loungeRouteKey(top, routes.length - 1, showingKey)}
              showing={showing}
              backGuard={playerGuard}
              onClose={closeProjector}
              onShowing={swapShowing}
            />
          </ProjectorSession>
        </TVFocusGuideView>
      ) : null}
    </>
  );
}

const styles = StyleSheet.create({
  fill: { flex: 1 },
  hidden: { display: 'none' },
  overlay: { ...StyleSheet.absoluteFill, zIndex: 100 },
});

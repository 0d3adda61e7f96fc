import { useCallback, useContext, useDeferredValue, useEffect, useMemo, useRef, useState } from 'react';
import { StyleSheet, View } from 'react-native';
import type { FindHit } from '@/features/hub/find-records';
import { HubOpenProvider, type OpenCard, stationDialIds } from '@/features/hub/opening';
import { pinShelfHold } from '@/features/hub/pin-marks';
import { StationHoldMenu } from '@/features/hub/screens/hold-menu';
import { usePinHold } from '@/features/hub/screens/pin-hold';
import { useTexts } from '@/foundation';
import { Page, type Palette, useFocusSettled, usePalette, usePaletteStyles } from '@/kit';
import {
  AnchoredLoungePage,
  type FocusNode,
  LoungeFindFilterButton,
  LoungeSpotContext,
  nudgeLoungeFocus,
  type PageGuards,
  useFindDismissal,
  useLoungeEntry,
  useNestedBack,
} from '@/lounge';
import { FIND_COPY } from '../copy';
import { type FindFilters, filtersKey, narrowedCount } from '../filters';
import type { FindCall } from '../find-call';
import { findLoungeFace, findShelves } from '../shelves';
import { useFindAll, useHubSearch } from '../state';
import { FindFilterPanel } from './filter-panel';
import { QueryField } from './query-field';
import { FindResults } from './results';

const CONTROL_HEIGHT = 60;
/** From a call, or from the closed panel, until the remote is moved. */
const FOCUS_PAUSE_MS = 400;
const NO_EDGES: [] = [];
const NO_CHIPS: [] = [];

export interface FindLoungePageProps extends PageGuards {
  /** The rail's latest request. */
  call: FindCall | null;
  onOpen: OpenCard;
}

/** Searches films, series, channels and matches together. */
export default function FindLoungePage({ call, backGuard, onNested, onOpen }: FindLoungePageProps) {
  const t = useTexts();
  const { spacing } = usePalette();
  const styles = usePaletteStyles(makeStyles);
  const { query, setQuery, filters, setFilters, chip, setChip, chips, active } = useHubSearch();
  const { groups, isLoading, isError, isFetching, retry, canShowMore, isShowingMore, showMore } = useFindAll(
    query,
    filters,
  );
  const [panelOpen, setPanelOpen] = useState(false);
  const [asking, setAsking] = useState(false);
  const [held, setHeld] = useState<FindHit | null>(null);
  /** The viewer has been on a result. */
  const [entered, setEntered] = useState(false);
  /** The remote has found its place: the field no longer asks for it. */
  const [placed, setPlaced] = useState(false);
  const [openSignal, setOpenSignal] = useState(0);
  const { armFirst, onEditingChange, disarm } = useFindDismissal();
  /** The remote is on the retry, and goes on to what it brings. */
  const [retried, setRetried] = useState(false);

  // Results give way to the next letter: they are drawn when there is time.
  const view = useDeferredValue(
    useMemo(() => {
      const shelves = findShelves(groups, query, filters, chip);
      const face = findLoungeFace({ active, isLoading, isError, shelves, chip });
      return {
        face,
        shelves,
        query,
        search: `${query.trim()}|${filtersKey(filters)}`,
        dialIds: stationDialIds(groups?.stations ?? []),
      };
    }, [groups, query, filters, chip, active, isLoading, isError]),
  );
  const hasResults = view.face === 'rails' || view.face === 'grid';

  const button = useRef<FocusNode | null>(null);
  const back = useRef<ReturnType<typeof setTimeout> | undefined>(undefined);
  useEffect(() => () => clearTimeout(back.current), []);
  const openPanel = useCallback(() => {
    setPanelOpen(true);
    setPlaced(true);
  }, []);
  const closePanel = useCallback(() => {
    setPanelOpen(false);
    clearTimeout(back.current);
    back.current = setTimeout(() => nudgeLoungeFocus(button.current), FOCUS_PAUSE_MS);
  }, []);
  const applyFilters = useCallback(
    (next: FindFilters) => {
      setFilters(next);
      closePanel();
    },
    [setFilters, closePanel],
  );

  useEffect(() => {
    if (call?.mode === 'type') setOpenSignal(call.at);
    if (call?.mode !== 'filters') return undefined;
    const timer = setTimeout(openPanel, FOCUS_PAUSE_MS);
    return () => clearTimeout(timer);
  }, [call, openPanel]);

  useNestedBack({ backGuard, onNested }, [panelOpen && closePanel, (asking || held !== null) && 'dialog']);
  const pinHold = usePinHold(setAsking);
  const flipPin = useCallback((hit: FindHit, pinned: boolean) => pinHold(hit, pinShelfHold(pinned)), [pinHold]);
  const onHold = useCallback(
    (hit: FindHit, pinned: boolean) => (hit.kind === 'station' ? setHeld(hit) : flipPin(hit, pinned)),
    [flipPin],
  );

  const tryAgain = useCallback(() => {
    setRetried(true);
    retry();
  }, [retry]);
  const onEditing = useCallback(
    (editing: boolean, submitted: boolean) => {
      // A claim for the field would end the typing in it.
      setPlaced(true);
      onEditingChange(editing, submitted);
    },
    [onEditingChange],
  );
  const enter = useCallback(() => {
    setEntered(true);
    setPlaced(true);
    setRetried(false);
    disarm();
  }, [disarm]);
  const entry = useMemo(() => [entered, enter] as const, [entered, enter]);
  const settled = useFocusSettled(!placed);
  const claim = useLoungeEntry();
  const spots = useContext(LoungeSpotContext);
  const onTopRow = useCallback(
    (focused: boolean) => {
      spots?.spot(focused ? 'tabs' : 'content');
      setRetried(false);
      if (focused) return;
      // The viewer has gone on: nothing may call the remote back.
      disarm();
      clearTimeout(back.current);
    },
    [spots, disarm],
  );

  const top = spacing(6);
  return (
    <HubOpenProvider value={onOpen}>
      <Page edges={NO_EDGES}>
        <AnchoredLoungePage>
          <FindResults
            view={view}
            isFetching={isFetching}
            onRetry={tryAgain}
            canShowMore={canShowMore}
            isShowingMore={isShowingMore}
            showMore={showMore}
            topInset={top + CONTROL_HEIGHT + spacing(1)}
            armFirst={armFirst || retried}
            entry={entry}
            onHold={onHold}
            chips={active ? chips : NO_CHIPS}
            chip={chip}
            onChip={setChip}
          />
          <View style={[styles.topRow, { top }]}>
            <LoungeFindFilterButton
              label={t(FIND_COPY.filters)}
              on={narrowedCount(filters) > 0}
              onPress={openPanel}
              focusRef={button}
              onFocusChange={onTopRow}
            />
            <QueryField
              onQuery={setQuery}
              openSignal={openSignal}
              refocusOnClose={!hasResults}
              preferFocus={settled}
              focusRef={claim}
              onEditingChange={onEditing}
              onFocusChange={onTopRow}
            />
          </View>
          <FindFilterPanel visible={panelOpen} value={filters} onApply={applyFilters} onClose={closePanel} />
          {held ? (
            <StationHoldMenu station={held} onClose={() => setHeld(null)} onPin={(pinned) => flipPin(held, pinned)} />
          ) : null}
        </AnchoredLoungePage>
      </Page>
    </HubOpenProvider>
  );
}

function makeStyles({ spacing }: Palette) {
  return StyleSheet.create({
    topRow: {
      position: 'absolute',
      zIndex: 2,
      left: spacing(10),
      right: spacing(8),
      flexDirection: 'row',
      alignItems: 'center',
      gap: spacing(3),
    },
  });
}

import { type ReactNode, useCallback, useDeferredValue, useEffect, useMemo, useState } from 'react';
import { StyleSheet, TVFocusGuideView, View } from 'react-native';
import { TV_TEXT } from '@/features/stations/copy';
import type { Rerun, RerunStation } from '@/features/stations/records.types';
import { rerunRails, rerunRowKey } from '@/features/stations/screens/focus-keys';
import { useShownName } from '@/features/stations/shown-name';
import { useTexts } from '@/foundation';
import {
  Focusable,
  type FocusNode,
  Icon,
  NO_EDGES,
  Page,
  type Palette,
  Photo,
  StyledText,
  useFocusSettled,
  usePalette,
  usePaletteStyles,
  useQueryFault,
} from '@/kit';
import {
  AnchoredLoungePage,
  asDestinations,
  LoungeLoading,
  LoungeNotice,
  LoungeRetry,
  useCardMemory,
  useLoungeEntry,
  useLoungeGuideTargets,
} from '@/lounge';
import type { RerunShowing } from '@/player/engine/showing.types';
import { ORDER_COPY } from '../copy';
import type { RerunOrder } from '../days';
import { useStationReruns } from '../state';
import { openDay, stationRerunShowing } from '../station-days';
import { DayPane } from './day-pane';
import { ProgrammeList } from './programme-list';

const DAY_PANE_W = 360;

interface StationRerunsProps {
  station: RerunStation;
  onPlay: (showing: RerunShowing) => void;
}

/** The past programmes of a station, day by day. */
export default function StationRerunsLoungePage({ station, onPlay }: StationRerunsProps) {
  const t = useTexts();
  const styles = usePaletteStyles(makeStyles);
  const name = useShownName()(station);
  const [order, setOrder] = useState<RerunOrder>('newest');
  const { query, days, isLooking, loadEarlier } = useStationReruns(station.id, order);

  const [picked, pick] = useState<string | null>(null);
  const open = openDay(days, picked);
  // The remote moves on along the days while the programmes of one are still being drawn.
  const drawn = useDeferredValue(open);
  const rails = useMemo(
    () => rerunRails(drawn?.day ?? null, drawn?.reruns.map(({ id }) => rerunRowKey(drawn.day, id)) ?? []),
    [drawn],
  );
  const settled = useFocusSettled(open !== null);
  const { remember, prefers } = useCardMemory(settled, rails, null);
  const armed = drawn ? rails[drawn.day]?.find(prefers) : undefined;

  // Once in each visit: later the open day has focus already, or the viewer has left it.
  const [arrived, setArrived] = useState(false);
  useEffect(() => {
    if (!settled) setArrived(false);
  }, [settled]);
  const pickDay = useCallback((day: string) => {
    setArrived(true);
    pick(day);
  }, []);
  const focusRow = useCallback(
    (key: string) => {
      setArrived(true);
      remember(key);
    },
    [remember],
  );

  const [dayNode, setDayNode] = useState<FocusNode | null>(null);
  const [pane, setPane] = useState<FocusNode | null>(null);
  const claim = useLoungeEntry();
  const openRef = useCallback(
    (node: FocusNode | null) => {
      setDayNode(node);
      claim(node);
    },
    [claim],
  );
  const paneTargets = useLoungeGuideTargets(dayNode, pane);

  const play = useCallback((rerun: Rerun) => onPlay(stationRerunShowing(rerun, name)), [onPlay, name]);
  const { showError, retry } = useQueryFault(query, !open);
  const claims = useFocusSettled(showError);

  let body: ReactNode;
  if (showError) {
    body = <LoungeRetry text={t(TV_TEXT.rerunsFault)} preferred={claims} onRetry={retry} />;
  } else if (isLooking) {
    body = <LoungeLoading />;
  } else if (!open || !drawn) {
    body = <LoungeNotice muted text={t(TV_TEXT.noReruns)} />;
  } else {
    body = (
      <View style={styles.panes}>
        <TVFocusGuideView destinations={asDestinations(paneTargets)} style={styles.pane}>
          <View ref={setPane} collapsable={false} style={styles.fill}>
            <DayPane
              days={days}
              open={open.day}
              lands={settled && !arrived}
              returns={armed !== undefined}
              openRef={openRef}
              onPick={pickDay}
              runs={query.data?.pages.length ?? 0}
              isLoadingMore={query.isFetchingNextPage}
              onNearEnd={loadEarlier}
            />
          </View>
        </TVFocusGuideView>
        <TVFocusGuideView autoFocus style={styles.fill}>
          <ProgrammeList
            key={drawn.day}
            day={drawn}
            preferredKey={armed}
            fallbackImage={station.logo}
            onFocusRow={focusRow}
            onPlay={play}
          />
        </TVFocusGuideView>
      </View>
    );
  }

  return (
    <Page edges={NO_EDGES}>
      <AnchoredLoungePage>
        <Header
          logo={station.logo}
          name={name}
          order={showError || query.isPending ? null : order}
          onFlip={() => setOrder(order === 'newest' ? 'oldest' : 'newest')}
        />
        {body}
      </AnchoredLoungePage>
    </Page>
  );
}

function Header({
  logo,
  name,
  order,
  onFlip,
}: {
  logo: string | null;
  name: string;
  /** Null while there is nothing to order. */
  order: RerunOrder | null;
  onFlip: () => void;
}) {
  const t = useTexts();
  const { colors, spacing } = usePalette();
  const styles = usePaletteStyles(makeStyles);
  return (
    <View style={styles.header}>
      {logo ? (
        <Photo url={logo} width={spacing(12)} height={spacing(8)} radius={0} fit="contain" style={styles.clear} />
      ) : null}
      <StyledText variant="title" numberOfLines={1} style={styles.fill}>
        {name}
      </StyledText>
      {order ? (
        <Focusable
          accessibilityRole="button"
          accessibilityLabel={t(ORDER_COPY[order].spoken)}
          onPress={onFlip}
          style={styles.order}
        >
          <Icon name="sort" color={colors.textPrimary} />
          <StyledText>{t(ORDER_COPY[order].shown)}</StyledText>
        </Focusable>
      ) : null}
    </View>
  );
}

function makeStyles({ colors, radius, spacing }: Palette) {
  return StyleSheet.create({
    fill: { flex: 1 },
    clear: { backgroundColor: colors.clear },
    header: {
      flexDirection: 'row',
      alignItems: 'center',
      gap: spacing(4),
      paddingHorizontal: spacing(10),
      paddingTop: spacing(6),
      paddingBottom: spacing(4),
    },
    order: {
      flexDirection: 'row',
      alignItems: 'center',
      gap: spacing(2),
      paddingHorizontal: spacing(5),
      paddingVertical: spacing(2),
      borderRadius: radius.round,
      backgroundColor: colors.surfaceVariant,
    },
    panes: { flex: 1, flexDirection: 'row', gap: spacing(4), paddingHorizontal: spacing(10) },
    pane: { width: DAY_PANE_W },
  });
}

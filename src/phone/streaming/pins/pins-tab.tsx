import { useState } from 'react';
import { ScrollView, StyleSheet, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import type { HubRow } from '@/features/catalogue/card-row';
import { HubOpenProvider, type OpenCard, useHubOpen } from '@/features/catalogue/opening';
import type { CardKind } from '@/features/catalogue/records.types';
import { PINS_COPY } from '@/features/pins/copy';
import { PIN_PICKS, type PinPick, pickShelves, pickWants, pinPageFace } from '@/features/pins/shelves';
import { usePinShelf } from '@/features/pins/state';
import { useTexts } from '@/foundation';
import {
  FaultNotice,
  Focusable,
  Icon,
  Page,
  type Palette,
  SIDE_EDGES,
  Spinner,
  StyledText,
  UnpluggedState,
  usePalette,
  usePaletteStyles,
} from '@/kit';
import { PickBar } from '@/phone/kit/pick-bar';
import { PickSheet } from '@/phone/kit/pick-sheet';
import { useStartPins, useUnpluggedRetry } from '@/state';
import { asPinPick } from './pin-looks';
import { PinKindGrid, PinShelfRail } from './pin-shelf-rail';

type Shelves = Readonly<Record<CardKind, HubRow>>;

function makeStyles({ spacing }: Palette) {
  return StyleSheet.create({
    body: { flex: 1 },
    empty: { flex: 1, alignItems: 'center', justifyContent: 'center', gap: spacing(4), padding: spacing(6) },
    partial: {
      flexDirection: 'row',
      alignItems: 'center',
      gap: spacing(3),
      paddingHorizontal: spacing(4),
      paddingBottom: spacing(4),
    },
    words: { flexShrink: 1 },
  });
}

/** Everything that the viewer pinned, or one kind of it. */
export default function PinsTab({ onOpen }: { onOpen?: OpenCard }) {
  const t = useTexts();
  const outer = useHubOpen();
  const styles = usePaletteStyles(makeStyles);
  const start = useStartPins();
  const [pick, setPick] = useState<PinPick>(start);
  const [picking, setPicking] = useState(false);
  const shelves: Shelves = {
    reel: usePinShelf('reel', pickWants(pick, 'reel')),
    saga: usePinShelf('saga', pickWants(pick, 'saga')),
    station: usePinShelf('station', pickWants(pick, 'station')),
    fixture: usePinShelf('fixture', pickWants(pick, 'fixture')),
  };
  return (
    <HubOpenProvider value={onOpen ?? outer}>
      <Page edges={SIDE_EDGES}>
        <PickBar label={t(PINS_COPY.picks[pick])} hint={t(PINS_COPY.pickTitle)} onPress={() => setPicking(true)} />
        <View style={styles.body}>
          <PinsBody pick={pick} shelves={shelves} />
        </View>
        <PickSheet
          visible={picking}
          title={t(PINS_COPY.pickTitle)}
          options={PIN_PICKS.map((key) => ({ key, label: t(PINS_COPY.picks[key]) }))}
          selectedKey={pick}
          onSelect={(key) => {
            setPicking(false);
            setPick(asPinPick(key) ?? pick);
          }}
          onClose={() => setPicking(false)}
        />
      </Page>
    </HubOpenProvider>
  );
}

function PinsBody({ pick, shelves }: { pick: PinPick; shelves: Shelves }) {
  const t = useTexts();
  const { spacing } = usePalette();
  const { bottom } = useSafeAreaInsets();
  const kinds = pickShelves(pick);
  const active = kinds.map((kind) => shelves[kind]);
  const retryAll = () => {
    for (const { retry } of active) void retry();
  };
  const { offline, retrying, retry } = useUnpluggedRetry(retryAll);
  const { face, partial } = pinPageFace({
    loading: active.some(({ isLoading }) => isLoading),
    failed: active.some(({ isError }) => isError),
    unplugged: offline,
    rowCount: active.reduce((count, { items }) => count + items.length, 0),
    waitAll: false,
  });
  if (face === 'loading') return <Spinner />;
  if (face === 'unplugged') return <UnpluggedState onRetry={retry} retrying={retrying} />;
  if (face === 'error') {
    return <FaultNotice message={t(PINS_COPY.loadFault)} retryLabel={t(PINS_COPY.retry)} onRetry={retryAll} />;
  }
  if (face === 'empty') return <PinsEmpty />;
  const notice = partial && <PinsPartialNotice shelves={active} />;
  if (pick !== 'all') {
    return (
      <>
        {notice}
        <PinKindGrid key={pick} kind={pick} shelf={shelves[pick]} />
      </>
    );
  }
  return (
    <ScrollView contentContainerStyle={{ paddingBottom: bottom + spacing(6) }} showsVerticalScrollIndicator={false}>
      {notice}
      {kinds.map((kind) => (
        <PinShelfRail key={kind} kind={kind} shelf={shelves[kind]} />
      ))}
    </ScrollView>
  );
}

function PinsEmpty() {
  const t = useTexts();
  const { colors } = usePalette();
  const styles = usePaletteStyles(makeStyles);
  return (
    <View style={styles.empty}>
      <Icon name="star-outline" size={64} color={colors.textTertiary} />
      <StyledText muted>{t(PINS_COPY.nothing)}</StyledText>
    </View>
  );
}

/** Some shelves failed; those that came are shown below. */
function PinsPartialNotice({ shelves }: { shelves: readonly HubRow[] }) {
  const t = useTexts();
  const { colors } = usePalette();
  const styles = usePaletteStyles(makeStyles);
  return (
    <View style={styles.partial}>
      <StyledText variant="caption" muted style={styles.words}>
        {t(PINS_COPY.partialFault)}
      </StyledText>
      <Focusable
        hitSlop={8}
        accessibilityRole="button"
        accessibilityLabel={t(PINS_COPY.retry)}
        onPress={() => {
          for (const { isError, retry } of shelves) if (isError) void retry();
        }}
      >
        <StyledText variant="caption" color={colors.primary}>
          {t(PINS_COPY.retry)}
        </StyledText>
      </Focusable>
    </View>
  );
}

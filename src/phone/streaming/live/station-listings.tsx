import { Fragment, type ReactNode } from 'react';
import { ScrollView, StyleSheet } from 'react-native';
import { airingRangeText, airingTimes } from '@/features/stations/airing-texts';
import { stationDay, UP_NEXT_STEP } from '@/features/stations/airings';
import { useBoundaryClock } from '@/features/stations/clocks';
import { useLiveSnag } from '@/features/stations/fault-notes';
import type { Airing } from '@/features/stations/records.types';
import { stationShowing } from '@/features/stations/showings';
import { useListings } from '@/features/stations/state';
import { useStationWords } from '@/features/stations/words';
import { useTexts } from '@/foundation';
import { FaultNotice, type Palette, Spinner, StyledText, usePalette, usePaletteStyles } from '@/kit';
import { EmptyLine } from '@/phone/kit/empty-line';
import { LayerFrame } from '@/phone/kit/layer-frame';
import { LayerHeader } from '@/phone/kit/layer-header';
import type { StationShowing } from '@/player/engine/showing.types';
import { scaledType, useClockText, useListingsTextScale } from '@/state';
import { AiringRow } from './airing-row';
import { COPY } from './copy';
import { RowRule } from './row-rule';

const NO_AIRINGS: readonly Airing[] = [];

interface StationListingsProps {
  stationId: string;
  name?: string;
  logo?: string | null;
  onBack: () => void;
  onPlay: (showing: StationShowing) => void;
}

/** What is on a station now, and what follows. */
export default function StationListings({ stationId, name = '', logo, onBack, onPlay }: StationListingsProps) {
  const t = useTexts();
  const query = useListings([stationId]);
  const entry = query.data?.find(({ id }) => id === stationId);
  const failing = query.isError && !entry;
  const report = useLiveSnag('stationListings', failing, query.error);
  let body: ReactNode;
  if (query.isPending) body = <Spinner />;
  else if (failing) {
    body = (
      <FaultNotice
        message={t(COPY.listingsFault)}
        retryLabel={t(COPY.retry)}
        onRetry={() => void query.refetch()}
        footnote={report ?? undefined}
      />
    );
  } else {
    const airings = entry?.airings ?? NO_AIRINGS;
    body = <Day airings={airings} onPlay={() => onPlay(stationShowing({ id: stationId, name }, airings))} />;
  }
  return (
    <LayerFrame>
      <LayerHeader title={name} logo={logo} onBack={onBack} />
      {body}
    </LayerFrame>
  );
}

function Day({ airings, onPlay }: { airings: readonly Airing[]; onPlay: () => void }) {
  const t = useTexts();
  const styles = usePaletteStyles(makeStyles);
  const { noListings } = useStationWords();
  const { clock } = useClockText();
  const textScale = useListingsTextScale();
  const { onNow, upNext } = stationDay(airings, useBoundaryClock(airings));
  const row = (airing: Airing) => ({
    title: airing.title.trim() || noListings,
    range: airingRangeText(airingTimes(airing, clock)),
    textScale,
  });
  if (!onNow && upNext.length === 0) return <EmptyLine text={t(COPY.listingsEmpty)} />;
  return (
    <ScrollView contentContainerStyle={styles.content}>
      {onNow ? (
        <>
          <Heading text={t(COPY.onNow)} textScale={textScale} />
          <AiringRow live {...row(onNow)} onPress={onPlay} />
        </>
      ) : null}
      {upNext.length > 0 ? <Heading text={t(COPY.upNext)} textScale={textScale} /> : null}
      {upNext.slice(0, UP_NEXT_STEP).map((airing, place) => (
        // biome-ignore lint/suspicious/noArrayIndexKey: two may begin together, and a row keeps nothing
        <Fragment key={`${airing.startsAt}:${place}`}>
          {place > 0 ? <RowRule /> : null}
          <AiringRow {...row(airing)} />
        </Fragment>
      ))}
    </ScrollView>
  );
}

function Heading({ text, textScale }: { text: string; textScale: number }) {
  const { typography } = usePalette();
  const styles = usePaletteStyles(makeStyles);
  return (
    <StyledText
      variant="overline"
      accessibilityRole="header"
      style={[styles.heading, scaledType(typography.overline, textScale)]}
    >
      {text}
    </StyledText>
  );
}

function makeStyles({ spacing }: Palette) {
  return StyleSheet.create({
    content: { paddingBottom: spacing(6) },
    heading: { paddingHorizontal: spacing(4), paddingTop: spacing(4), paddingBottom: spacing(1) },
  });
}

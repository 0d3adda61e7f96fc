import { useMemo } from 'react';
import { StyleSheet, View } from 'react-native';
import type { TileIds } from '@/features/multiview/tile-set';
import { liveAiring } from '@/features/stations/airings';
import { useBoundaryClock } from '@/features/stations/clocks';
import type { Airing, Station } from '@/features/stations/records.types';
import { useListings } from '@/features/stations/state';
import { type Palette, StyledText, usePalette, usePaletteStyles } from '@/kit';
import { useClockText } from '@/state';
import { AiringLine } from './airing-line';
import { PHONE_MULTIVIEW_COPY } from './copy';

const NONE: readonly Airing[] = [];

/** What is on now. The station's own record tells what was on when multiview opened, and tiles play for hours. */
function useOnNow({ id, onNow }: Station, asked: TileIds): Airing | null {
  const airings = useListings(asked).data?.find((station) => station.id === id)?.airings;
  const known = useMemo(() => airings ?? (onNow ? [onNow] : NONE), [airings, onNow]);
  const now = useBoundaryClock(known);
  const airing = liveAiring(known, now) ?? (airings ? null : onNow);
  return airing?.endsAt != null && airing.endsAt <= now ? null : airing;
}

/** Which of the tiles is heard. */
export function HearingCard({ station, asked }: { station: Station; asked: TileIds }) {
  const { colors } = usePalette();
  const styles = usePaletteStyles(makeStyles);
  const { clock } = useClockText();
  const airing = useOnNow(station, asked);
  return (
    <View style={styles.card}>
      <StyledText variant="mediaCaption" tKey={PHONE_MULTIVIEW_COPY.hearing} color={colors.onMediaSoft} />
      <StyledText variant="mediaBody" color={colors.onMedia} numberOfLines={1}>
        {station.name}
      </StyledText>
      {airing ? <AiringLine airing={airing} clock={clock} color={colors.onMediaSoft} /> : null}
    </View>
  );
}

const makeStyles = ({ colors, radius, spacing }: Palette) =>
  StyleSheet.create({
    card: {
      gap: spacing(0.5),
      paddingHorizontal: spacing(4),
      paddingVertical: spacing(3),
      borderRadius: radius.soft,
      backgroundColor: colors.mediaKey,
    },
  });

import { memo, useCallback } from 'react';
import { StyleSheet, View } from 'react-native';
import { TV_TEXT } from '@/features/stations/copy';
import type { RerunStation } from '@/features/stations/records.types';
import { Nameplate } from '@/features/stations/screens/nameplate';
import type { CardPlace } from '@/features/stations/screens/station-cards';
import { useShownName } from '@/features/stations/shown-name';
import { useTexts } from '@/foundation';
import { Focusable, type Palette, Photo, StyledText, useCardFocus, usePaletteStyles } from '@/kit';
import { RERUN_CARD_W, RERUN_LOGO } from './shelf-layout';

export type OpenReruns = (station: RerunStation) => void;

interface LoungeRerunStationCardProps extends CardPlace<RerunStation> {
  onOpen: OpenReruns;
}

/** A station whose past programmes can be watched. */
export const LoungeRerunStationCard = memo(function LoungeRerunStationCard({
  station,
  focusKey,
  prefersFocus,
  focusRef,
  onFocusStation,
  onOpen,
}: LoungeRerunStationCardProps) {
  const t = useTexts();
  const styles = usePaletteStyles(makeStyles);
  const name = useShownName()(station);
  const focus = useCardFocus({ prefers: prefersFocus, focusRef, onFocus: () => onFocusStation(focusKey, station) });
  return (
    <View style={styles.place}>
      <Focusable
        {...focus}
        ring={false}
        accessibilityRole="button"
        accessibilityLabel={name}
        onPress={() => onOpen(station)}
        style={styles.card}
        focusedStyle={styles.lit}
      >
        {station.logo ? (
          <>
            <Photo url={station.logo} width={RERUN_LOGO} height={RERUN_LOGO} fit="contain" style={styles.logo} />
            <StyledText numberOfLines={1} style={styles.name}>
              {name}
            </StyledText>
          </>
        ) : (
          <View style={styles.nameplate}>
            <Nameplate name={name} />
          </View>
        )}
        <StyledText variant="caption" muted numberOfLines={1}>
          {t(TV_TEXT.seeReruns)}
        </StyledText>
      </Focusable>
    </View>
  );
});

export function useDrawRerunStation(onOpen: OpenReruns) {
  return useCallback(
    (place: CardPlace<RerunStation>) => <LoungeRerunStationCard {...place} onOpen={onOpen} />,
    [onOpen],
  );
}

function makeStyles({ colors, line, radius, spacing, typography }: Palette) {
  return StyleSheet.create({
    place: { width: RERUN_CARD_W, marginRight: spacing(3) },
    card: {
      padding: spacing(3) - line.ring,
      borderWidth: line.ring,
      borderColor: colors.clear,
      borderRadius: radius.art,
      backgroundColor: colors.surfaceVariant,
    },
    lit: { borderColor: colors.focus, backgroundColor: colors.surface, transform: [{ scale: 1.06 }] },
    logo: { marginBottom: spacing(2), backgroundColor: colors.clear },
    name: { fontWeight: '700' },
    // As high as a logo and the name under it.
    nameplate: { height: RERUN_LOGO + spacing(2) + typography.body.lineHeight, justifyContent: 'center' },
  });
}

import { StyleSheet, View } from 'react-native';
import { APP_VERSION, useTexts } from '@/foundation';
import { StyledText, usePalette } from '@/kit';
import { useClockText, useDayText, useHostClock } from '@/state';
import { RAIL_COPY } from '../copy';

const CLOCK_STEP_MS = 30_000;

/** The foot of the open rail: clock, day and version. */
export function PassRailFloor() {
  const t = useTexts();
  const { colors, spacing } = usePalette();
  const now = useHostClock(CLOCK_STEP_MS);
  const { clock } = useClockText();
  const dayOf = useDayText();
  return (
    <View style={{ paddingTop: spacing(2) }}>
      <View style={[styles.row, { gap: spacing(2) }]}>
        <StyledText variant="mediaBody" numberOfLines={1} style={styles.clock}>
          {clock(now)}
        </StyledText>
        <StyledText variant="mediaCaption" numberOfLines={1} color={colors.textSecondary} style={styles.day}>
          {dayOf(now)}
        </StyledText>
      </View>
      {APP_VERSION ? (
        <StyledText variant="mediaCaption" numberOfLines={1} color={colors.textSecondary}>
          {t(RAIL_COPY.version, { version: APP_VERSION })}
        </StyledText>
      ) : null}
    </View>
  );
}

const styles = StyleSheet.create({
  row: { flexDirection: 'row', alignItems: 'baseline' },
  clock: { fontWeight: '600' },
  day: { flex: 1 },
});

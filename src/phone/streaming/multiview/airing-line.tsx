import { StyleSheet, View } from 'react-native';
import type { Airing } from '@/features/stations/records.types';
import { StyledText } from '@/kit';
import type { useClockText } from '@/state';

interface AiringLineProps {
  airing: Airing;
  clock: ReturnType<typeof useClockText>['clock'];
  color?: string;
}

/** What is on, and since when. */
export function AiringLine({ airing: { startsAt, title }, clock, color }: AiringLineProps) {
  return (
    <View style={styles.row}>
      {startsAt === null ? null : (
        <StyledText variant="caption" color={color} muted>
          {clock(startsAt)}
        </StyledText>
      )}
      <StyledText variant="caption" color={color} muted numberOfLines={1} style={styles.title}>
        {title}
      </StyledText>
    </View>
  );
}

const styles = StyleSheet.create({
  row: { flexDirection: 'row', gap: 6 },
  title: { flex: 1 },
});

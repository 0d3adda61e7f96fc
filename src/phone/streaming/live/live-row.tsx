import { memo } from 'react';
import { StyleSheet, View } from 'react-native';
import { Focusable, Icon, type Palette, StyledText, usePalette, usePaletteStyles } from '@/kit';
import { rowLook } from './row-look';

/** Wide enough for "12:30 PM". */
const TIME_WIDTH = 68;

interface LiveRowProps {
  time: string;
  title: string;
  station: string;
  onAir: boolean;
  onPress: () => void;
}

function makeStyles(palette: Palette) {
  return StyleSheet.create({
    ...rowLook(palette),
    time: { width: TIME_WIDTH, fontVariant: ['tabular-nums'] },
  });
}

/** One programme in a list that goes by time. */
export const LiveRow = memo(function LiveRow({ time, title, station, onAir, onPress }: LiveRowProps) {
  const { colors } = usePalette();
  const styles = usePaletteStyles(makeStyles);
  return (
    <Focusable style={styles.row} accessibilityRole="button" onPress={onPress}>
      <StyledText numberOfLines={1} color={onAir ? colors.accentInk : colors.textSecondary} style={styles.time}>
        {time}
      </StyledText>
      <View style={styles.texts}>
        <StyledText numberOfLines={1} style={styles.title}>
          {title}
        </StyledText>
        <StyledText variant="caption" muted numberOfLines={1}>
          {station}
        </StyledText>
      </View>
      {onAir ? <Icon name="wifi" size={18} color={colors.accentInk} /> : null}
    </Focusable>
  );
});

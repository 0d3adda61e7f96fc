import { memo } from 'react';
import { StyleSheet, View } from 'react-native';
import { useTexts } from '@/foundation';
import { Focusable, LaunchBadge, type Palette, Photo, StyledText, usePalette, usePaletteStyles } from '@/kit';
import { useLaunchMark } from '@/state';
import { COPY } from './copy';

const LOGO = 52;

interface StationRowProps {
  /** With it, the row of the launch station is marked. */
  stationId?: string;
  logo: string | null;
  name: string;
  now?: string;
  next?: string | null;
  onPress: () => void;
  onLongPress?: () => void;
}

function makeStyles({ colors, spacing }: Palette) {
  return StyleSheet.create({
    row: {
      flex: 1,
      flexDirection: 'row',
      alignItems: 'center',
      gap: spacing(3),
      minHeight: LOGO + spacing(5),
      paddingLeft: spacing(4),
      paddingRight: spacing(2),
      paddingVertical: spacing(2),
    },
    mark: { position: 'absolute', left: -spacing(1), bottom: -spacing(1) },
    texts: { flex: 1 },
    name: { fontWeight: '700' },
    next: { color: colors.textTertiary },
  });
}

/** A station, with what is on and what follows. */
export const StationRow = memo(function StationRow({
  stationId,
  logo,
  name,
  now,
  next,
  onPress,
  onLongPress,
}: StationRowProps) {
  const t = useTexts();
  const { radius } = usePalette();
  const styles = usePaletteStyles(makeStyles);
  const mark = useLaunchMark(stationId);
  return (
    <Focusable style={styles.row} accessibilityRole="button" onPress={onPress} onLongPress={onLongPress}>
      <View>
        <Photo url={logo} width={LOGO} height={LOGO} radius={radius.snug} fit="contain" title={name} />
        {mark ? <LaunchBadge label={mark} style={styles.mark} /> : null}
      </View>
      <View style={styles.texts}>
        <StyledText numberOfLines={1} style={styles.name}>
          {name}
        </StyledText>
        {now ? (
          <StyledText variant="caption" muted numberOfLines={1}>
            {now}
          </StyledText>
        ) : null}
        {next ? (
          <StyledText variant="caption" numberOfLines={1} style={styles.next}>
            {t(COPY.next, { title: next })}
          </StyledText>
        ) : null}
      </View>
    </Focusable>
  );
});

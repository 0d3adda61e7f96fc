import { StyleSheet, View } from 'react-native';
import { useTexts } from '@/foundation';
import { Focusable, Icon, type Palette, StyledText, usePalette, usePaletteStyles } from '@/kit';
import { scaledType } from '@/state';
import { COPY } from './copy';
import { rowLook } from './row-look';

const MARK = 20;

interface AiringRowProps {
  title: string;
  range: string;
  live?: boolean;
  /** The viewer's size for listings. */
  textScale?: number;
  onPress?: () => void;
}

function makeStyles(palette: Palette) {
  const { colors, radius, spacing } = palette;
  return StyleSheet.create({
    ...rowLook(palette),
    mark: { width: MARK },
    badge: {
      paddingHorizontal: spacing(2.5),
      paddingVertical: spacing(0.5),
      borderRadius: radius.round,
      backgroundColor: colors.accent,
    },
    badgeText: { color: colors.onAccent, fontWeight: '700' },
  });
}

/** One programme of a station's day. */
export function AiringRow({ title, range, live = false, textScale = 1, onPress }: AiringRowProps) {
  const t = useTexts();
  const { colors, typography } = usePalette();
  const styles = usePaletteStyles(makeStyles);
  const body = (
    <>
      <View style={styles.mark}>{live ? <Icon name="broadcast" size={MARK} color={colors.accentInk} /> : null}</View>
      <View style={styles.texts}>
        <StyledText numberOfLines={1} style={[styles.title, scaledType(typography.body, textScale)]}>
          {title}
        </StyledText>
        <StyledText variant="caption" muted numberOfLines={1} style={scaledType(typography.caption, textScale)}>
          {range}
        </StyledText>
      </View>
      {live ? <LiveBadge /> : null}
    </>
  );
  if (!onPress) return <View style={styles.row}>{body}</View>;
  return (
    <Focusable
      style={styles.row}
      accessibilityRole="button"
      accessibilityLabel={`${t(live ? COPY.liveBadge : COPY.play)}: ${title}`}
      onPress={onPress}
    >
      {body}
    </Focusable>
  );
}

function LiveBadge() {
  const t = useTexts();
  const styles = usePaletteStyles(makeStyles);
  return (
    <View style={styles.badge}>
      <StyledText variant="caption" style={styles.badgeText}>
        {t(COPY.liveBadge)}
      </StyledText>
    </View>
  );
}

import { StyleSheet, View } from 'react-native';
import { useTexts } from '@/foundation';
import { Focusable, type Palette, StyledText, useLit, usePaletteStyles } from '@/kit';
import { FOLD_RAIL, type FoldHeaderArgs } from '@/lounge';
import { useActiveViewerCard } from '../choice';
import { VIEWER_COPY } from '../copy';
import { ViewerEmblem } from '../emblem';

interface RailViewerBadgeProps extends FoldHeaderArgs {
  /** Lets somebody else watch. */
  onPress: () => void;
}

/** Who is watching, at the head of the rail. */
export function RailViewerBadge({ open, onFocus, onBlur, onPress }: RailViewerBadgeProps) {
  const t = useTexts();
  const styles = usePaletteStyles(makeStyles);
  const card = useActiveViewerCard();
  const { lit, follow } = useLit(onFocus, onBlur);
  const change = t(VIEWER_COPY.switchViewer);
  return (
    <Focusable
      ring="border"
      {...follow}
      onPress={onPress}
      accessibilityRole="button"
      accessibilityLabel={change}
      style={[styles.badge, open && styles.open, open && lit && styles.lit]}
    >
      <ViewerEmblem
        size={FOLD_RAIL.emblem}
        url={card?.emblemUrl}
        name={card?.name}
        viewerNumber={card?.number}
        fallback="glyph"
        style={lit && styles.nudged}
      />
      {open && (
        <View style={styles.words}>
          <StyledText variant="mediaBody" numberOfLines={1} style={styles.name}>
            {card?.name || t(VIEWER_COPY.nameless)}
          </StyledText>
          <StyledText variant="mediaCaption" muted numberOfLines={1}>
            {change}
          </StyledText>
        </View>
      )}
    </Focusable>
  );
}

function makeStyles({ colors }: Palette) {
  return StyleSheet.create({
    badge: {
      flexDirection: 'row',
      alignItems: 'center',
      justifyContent: 'center',
      paddingVertical: FOLD_RAIL.badgePadY,
      borderRadius: FOLD_RAIL.rowRadius,
    },
    open: { justifyContent: 'flex-start', paddingHorizontal: FOLD_RAIL.badgePadX },
    lit: { backgroundColor: colors.surfaceVariant },
    nudged: { transform: [{ scale: FOLD_RAIL.emblemNudge }] },
    words: { flex: 1, marginLeft: FOLD_RAIL.badgeTextGap },
    name: { fontWeight: '600' },
  });
}

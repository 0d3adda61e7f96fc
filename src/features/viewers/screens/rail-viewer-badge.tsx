import { type ReactNode, useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { useTexts } from '@/foundation';
import { Focusable, type Palette, StyledText, useLit, usePaletteStyles } from '@/kit';
import { FOLD_RAIL, type FoldHeaderArgs } from '@/lounge';
import { useActiveViewerCard, useSwitchViewer } from '../choice';
import { VIEWER_COPY } from '../copy';
import { ViewerEmblem } from '../emblem';
import type { ViewerFlowProps } from './viewer-flow';

interface RailViewerBadgeProps extends FoldHeaderArgs {
  /** Draws the flow, which loads when it is first opened. */
  drawFlow: (props: ViewerFlowProps) => ReactNode;
}

/** Who is watching, at the head of the rail; a press lets somebody else watch. */
export function RailViewerBadge({ open, onFocus, onBlur, drawFlow }: RailViewerBadgeProps) {
  const t = useTexts();
  const styles = usePaletteStyles(makeStyles);
  const card = useActiveViewerCard();
  const switchTo = useSwitchViewer();
  const [choosing, setChoosing] = useState(false);
  const { lit, follow } = useLit(onFocus, onBlur);
  const close = () => setChoosing(false);
  const change = t(VIEWER_COPY.switchViewer);
  return (
    <>
      <Focusable
        ring="border"
        {...follow}
        onPress={() => setChoosing(true)}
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
      {choosing &&
        drawFlow({
          framed: true,
          onChosen: (viewer) => {
            switchTo(viewer);
            close();
          },
          onExit: close,
        })}
    </>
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

import { memo, type ReactNode, useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { useTexts } from '@/foundation';
import { type IconName, type Palette, PROJECTOR_FADE, StyledText, usePalette, usePaletteStyles } from '@/kit';
import { LoungeScrim } from '@/lounge';
import { outletName } from '../engine/showing';
import type { Showing } from '../engine/showing.types';
import type { ChromeFocus } from './chrome-focus';
import { EDGE_PILLS, type EdgeAction, type EdgePill } from './live-edge';
import { LoungeMediaButton, LoungeTopBox } from './widgets';

const EDGE_ICONS: Record<EdgePill, IconName> = { top: 'clock', live: 'broadcast' };

const makeStyles = ({ spacing }: Palette) =>
  StyleSheet.create({
    title: { flex: 1 },
    lower: {
      position: 'absolute',
      left: 0,
      right: 0,
      bottom: 0,
      paddingTop: spacing(26),
      paddingBottom: spacing(10),
      paddingHorizontal: '4%',
    },
  });

/** The showings beside the playing one, and the words on their keys. */
export interface ShowingNeighbours {
  prev: Showing | null;
  next: Showing | null;
  label: (showing: Showing) => string;
}

export interface TopBoxProps {
  showing: Showing;
  neighbours: ShowingNeighbours | null;
  edgeAction: EdgeAction | null;
  focus: ChromeFocus;
  onShowing?: (showing: Showing) => void;
}

/** The title and the ways to other showings. On a station only the way back to a programme's start. */
export const TopBox = memo(function TopBox({ showing, neighbours, edgeAction, focus, onShowing }: TopBoxProps) {
  const t = useTexts();
  const styles = usePaletteStyles(makeStyles);
  const station = showing.kind === 'station';
  if (station && !edgeAction) return null;
  const outlet = outletName(showing);
  const neighbour = (beside: Showing | null | undefined, icon: IconName, label: string) => {
    if (!beside || !onShowing) return null;
    const text = neighbours?.label(beside);
    return (
      <LoungeMediaButton
        icon={icon}
        text={text}
        wide={Boolean(text)}
        iconAfter={icon === 'chevron-right'}
        accessibilityLabel={t(label)}
        onPress={() => onShowing(beside)}
      />
    );
  };
  return (
    <LoungeTopBox armed bare={station}>
      <View style={styles.title}>
        {!station && (
          <StyledText variant="mediaTitle" numberOfLines={1}>
            {showing.title}
          </StyledText>
        )}
        {outlet && (
          <StyledText variant="mediaCaption" muted numberOfLines={1}>
            {outlet}
          </StyledText>
        )}
      </View>
      {edgeAction && <EdgePillKey {...edgeAction} focus={focus} />}
      {neighbour(neighbours?.prev, 'chevron-left', 'q4i0qwez')}
      {neighbour(neighbours?.next, 'chevron-right', 'q2xx27wd')}
    </LoungeTopBox>
  );
});

function EdgePillKey({ pill, run, focus }: EdgeAction & { focus: ChromeFocus }) {
  const t = useTexts();
  const [first] = useState(focus.pillClaims);
  const text = t(EDGE_PILLS[pill]);
  return (
    <LoungeMediaButton
      ref={focus.pill}
      wide
      icon={EDGE_ICONS[pill]}
      text={text}
      accessibilityLabel={text}
      hasTVPreferredFocus={first}
      onFocus={() => focus.note('top')}
      onPress={run}
    />
  );
}

/** The block of controls at the bottom edge. */
export function LowerChrome({ children }: { children: ReactNode }) {
  const { colors } = usePalette();
  const styles = usePaletteStyles(makeStyles);
  return (
    <View style={styles.lower}>
      <LoungeScrim color={colors.mediaGround} stops={PROJECTOR_FADE} direction="down" />
      <View>{children}</View>
    </View>
  );
}

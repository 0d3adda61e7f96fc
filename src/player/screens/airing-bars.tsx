import { type ReactNode, useRef } from 'react';
import { StyleSheet, View } from 'react-native';
import { type Palette, StyledText, usePaletteStyles } from '@/kit';
import { useClockText } from '@/state';
import { useOnAir } from '../engine/on-air';
import type { StationShowing } from '../engine/showing.types';
import type { ChromeFocus } from './chrome-focus';
import { LoungeSeekTrack } from './seek-bar';
import { SeekKnob, usePlayLabel } from './seek-rows';

const makeStyles = ({ spacing }: Palette) =>
  StyleSheet.create({
    line: { flexDirection: 'row', alignItems: 'center', gap: spacing(6) },
    heading: { flex: 1 },
    times: { flexDirection: 'row', justifyContent: 'space-between' },
  });

export interface AiringBarsProps {
  station: StationShowing;
  controls: ReactNode;
  focus: ChromeFocus;
  playing: boolean;
  setPlaying: (playing: boolean) => void;
}

/** The programme on air. The live knob is on its bar or, without listings, on the title. */
export function AiringBars({ station, controls, focus, playing, setPlaying }: AiringBarsProps) {
  const { clock } = useClockText();
  const { airing, share } = useOnAir(station.airings);
  const label = usePlayLabel(playing);
  const styles = usePaletteStyles(makeStyles);
  const onBar = airing !== null;
  const place = useRef({ onBar, moved: false });
  if (place.current.onBar !== onBar) place.current.moved = true;

  const knob = (child: ReactNode) => (
    <SeekKnob
      ref={focus.knob}
      // Listings that arrive late move the knob; focus goes with it, and is not called there from elsewhere.
      first={place.current.moved ? focus.onRow('live') : !focus.pillClaims()}
      label={label}
      onFocus={() => focus.note('live')}
      onPress={() => setPlaying(!playing)}
    >
      {child}
    </SeekKnob>
  );
  const heading = (
    <StyledText variant="mediaHeading" numberOfLines={1}>
      {airing?.title || station.title}
    </StyledText>
  );
  return (
    <>
      {airing && (
        <StyledText variant="mediaCaption" muted numberOfLines={1}>
          {station.title}
        </StyledText>
      )}
      <View style={styles.line}>
        <View style={styles.heading}>{onBar ? heading : knob(heading)}</View>
        {controls}
      </View>
      {airing && (
        <>
          {knob(<LoungeSeekTrack fraction={share} />)}
          <View style={styles.times}>
            <StyledText variant="mediaCaption">{clock(airing.startMs)}</StyledText>
            <StyledText variant="mediaCaption" muted>
              {clock(airing.endMs)}
            </StyledText>
          </View>
        </>
      )}
    </>
  );
}

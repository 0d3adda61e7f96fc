import { memo, useCallback, useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { useTexts } from '@/foundation';
import { type IconName, type Palette, PROJECTOR_FADE, StyledText, usePalette, usePaletteStyles } from '@/kit';
import { LoungeScrim } from '@/lounge';
import { CHROME_COPY, EDGE_PILLS } from '../controls/copy';
import { EDGE_FACES } from '../controls/faces';
import { type EdgeAction, type MultiviewStation, multiviewStation, type ReplayEdge } from '../controls/live-edge';
import type { ShowingNeighbours } from '../controls/neighbours.types';
import type { SettingKind } from '../controls/pick-dialogs';
import type { PlayTime } from '../engine/playback.types';
import type { ProjectorState } from '../engine/projector.types';
import { outletName } from '../engine/showing';
import type { Showing } from '../engine/showing.types';
import { AiringBars } from './airing-bars';
import type { ChromeFocus } from './chrome-focus';
import { ControlRow, loungeFeed } from './control-row';
import { EventBar, SeekKnob, SeekPeeks, SeekRow, TimeRow, usePlayLabel } from './seek-rows';
import type { StepSeek } from './step-seek';
import { LoungeMediaButton, LoungeTopBox } from './widgets';

const makeStyles = ({ spacing }: Palette) =>
  StyleSheet.create({
    title: { flex: 1 },
    lower: {
      position: 'absolute',
      left: 0,
      right: 0,
      bottom: 0,
      paddingTop: spacing(16),
      paddingBottom: spacing(10),
      paddingHorizontal: '4%',
    },
  });

interface TopBoxProps {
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
      {neighbour(neighbours?.prev, 'chevron-left', CHROME_COPY.previous)}
      {neighbour(neighbours?.next, 'chevron-right', CHROME_COPY.next)}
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
      icon={EDGE_FACES[pill]}
      text={text}
      accessibilityLabel={text}
      hasTVPreferredFocus={first}
      onFocus={() => focus.note('top')}
      onPress={run}
    />
  );
}

interface LowerChromeProps {
  showing: Showing;
  player: ProjectorState;
  /** What the seek bar shows. */
  time: PlayTime;
  seek: StepSeek;
  focus: ChromeFocus;
  edge: ReplayEdge | null;
  onOpen: (kind: SettingKind) => void;
  onMultiview?: (station: MultiviewStation) => void;
  onSnag?: () => void;
}

/** The block at the bottom edge: what can be set, and where the playback stands. */
export function LowerChrome({
  showing,
  player,
  time,
  seek,
  focus,
  edge,
  onOpen,
  onMultiview,
  onSnag,
}: LowerChromeProps) {
  const { colors } = usePalette();
  const styles = usePaletteStyles(makeStyles);
  const { picks, session, playing, setPlaying, live, peek } = player;
  const label = usePlayLabel(playing);
  const station = showing.kind === 'station' ? showing : null;
  const toMultiview = useCallback(() => station && onMultiview?.(multiviewStation(station)), [station, onMultiview]);
  const controls = (
    <ControlRow
      menu={picks.menu}
      doze={session.doze}
      feed={loungeFeed(showing.kind)}
      inline={station !== null}
      onOpen={onOpen}
      first={focus.pickClaims}
      onLand={focus.noteRow}
      onMultiview={station && onMultiview ? toMultiview : undefined}
      onSnag={onSnag}
      snagRef={focus.snag}
    />
  );
  return (
    <View style={styles.lower}>
      <LoungeScrim color={colors.mediaGround} stops={PROJECTOR_FADE} direction="down" />
      {station ? (
        <AiringBars station={station} controls={controls} focus={focus} playing={playing} setPlaying={setPlaying} />
      ) : (
        <View>
          {controls}
          {live ? (
            <SeekKnob
              focus={focus}
              row="live"
              first={focus.knobClaims()}
              label={label}
              onPress={() => setPlaying((now) => !now)}
            >
              <EventBar focus={focus} time={time} />
            </SeekKnob>
          ) : (
            <SeekRow
              focus={focus}
              seek={seek}
              time={time}
              marker={edge?.share ?? null}
              playing={playing}
              setPlaying={setPlaying}
            />
          )}
          <TimeRow time={time} />
          {!live && <SeekPeeks frames={peek} focus={focus} seek={seek} time={time} playing={playing} />}
        </View>
      )}
    </View>
  );
}

import { type RefObject, useCallback, useContext, useEffect, useMemo, useRef, useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { BackGuardContext } from '@/cameras/back-guard';
import { Focusable, type Palette, usePaletteStyles } from '@/kit';
import type { BackGuard } from '@/lounge';
import { useCell } from '../engine/cell';
import { useProjector } from '../engine/projector';
import type { ShowingReport } from '../engine/projector.types';
import type { Showing } from '../engine/showing.types';
import { type SightHandle, SightSignal } from '../engine/signal/sight-signal';
import { useWarmPeek } from '../engine/stream/peeks';
import { AiringBars } from './airing-bars';
import { BufferHint, useBufferHint } from './buffering-hint';
import { DialLayer, type DialRenderer, useDial } from './channel-dial';
import { LowerChrome, type ShowingNeighbours, TopBox } from './chrome';
import { ChromeFocus } from './chrome-focus';
import { ControlRow, loungeFeed, type SettingKind } from './control-row';
import { useCueAction } from './cues';
import { useIdleChrome } from './idle-chrome';
import { multiviewStation, useEdgeAction, useReplayEdge, useWithEdge } from './live-edge';
import { PickDialogs } from './pick-dialogs';
import { usePlayerKeys } from './player-keys';
import { LoungeRecovery } from './recovery-panel';
import { useSeekLanding } from './seek-landing';
import { EventBar, SeekKnob, SeekPeeks, SeekRow, TimeRow, usePlayLabel } from './seek-rows';
import { useDoze } from './sleep-timer';
import { useStepSeek } from './step-seek';
import { useNodCheck } from './still-watching';
import { LoungeCueBadge, LoungePauseDisc, ProjectorBackdrop } from './widgets';

const makeStyles = ({ colors }: Palette) =>
  StyleSheet.create({
    ground: { flex: 1, backgroundColor: colors.mediaGround },
    hint: { ...StyleSheet.absoluteFill, alignItems: 'center', justifyContent: 'center' },
  });

export interface ProjectorPageProps {
  showing: Showing;
  report: ShowingReport | null;
  backGuard?: BackGuard;
  onClose: () => void;
  neighbours?: ShowingNeighbours | null;
  /** Plays another showing in this player; without it nothing here leads to one. */
  onShowing?: (showing: Showing) => void;
  dial?: DialRenderer;
  onMultiview?: (station: { id: string; name: string }) => void;
}

/** The player on a television. It is drawn anew by events; what time and keys change draws itself. */
export default function ProjectorPage({
  showing,
  report,
  backGuard,
  onClose,
  neighbours = null,
  onShowing,
  dial: drawDial,
  onMultiview,
}: ProjectorPageProps) {
  const styles = usePaletteStyles(makeStyles);
  const [open, setOpen] = useState<SettingKind | null>(null);

  const next = (onShowing && neighbours?.next) ?? null;
  const playNext = useMemo(() => (next && onShowing ? () => onShowing(next) : null), [next, onShowing]);
  const edge = useReplayEdge(showing);
  const player = useWithEdge(useProjector(showing, report, onClose, playNext), edge);
  const { phase, playing, setPlaying, live, framed, url, attempt, picks, session, signal } = player;
  const ready = phase.kind === 'ready';
  const faulted = phase.kind === 'fault';
  const picking = ready && open !== null;
  const station = showing.kind === 'station' ? showing : null;
  const dialed = Boolean(drawDial && onShowing && station);

  const [focus] = useState(() => new ChromeFocus(station !== null, session.edgeHandoff.current));
  useEffect(() => {
    session.edgeHandoff.current = false;
  }, [session]);
  const handOff = useMemo(
    () =>
      onShowing
        ? (other: Showing) => {
            session.edgeHandoff.current = true;
            onShowing(other);
          }
        : null,
    [onShowing, session],
  );
  const edgeAction = useEdgeAction(showing, handOff);
  const cue = useCueAction(player, showing, next !== null);

  const landing = useSeekLanding(player);
  const dial = useDial(dialed && !picking);
  const chrome = useIdleChrome(!playing || !ready || picking, cue !== null);
  const shown = useCell(chrome.shown);
  const scanTick = useRef(() => {});
  const { seek, shown: time } = useStepSeek(landing.projection, {
    stepTo: landing.stepTo,
    cancelBurst: landing.cancelBurst,
    onScanTick: () => scanTick.current(),
  });

  const closePick = useCallback(() => {
    setOpen(null);
    chrome.wake();
  }, [chrome]);
  const doze = useDoze(player, () => chrome.wake());
  const nod = useNodCheck(player, { ask: () => setOpen(null), stop: onClose });
  const keys = usePlayerKeys({
    player,
    time,
    seek,
    chrome,
    focus,
    dial,
    dialed,
    picking,
    closePick,
    onClose,
    onInput: nod.note,
  });
  scanTick.current = () => (chrome.shown.now() ? chrome.wake() : keys.openChrome());
  useBackGuard(backGuard, keys.back);
  useWarmPeek(player.peek, framed);

  const playingNow = useRef(playing);
  playingNow.current = playing;
  useEffect(() => {
    if (shown) return;
    focus.leave();
    if (playingNow.current) seek.land();
    else seek.drop();
  }, [shown, focus, seek]);

  const hinted = useBufferHint({ buffering: player.buffering, startup: ready && !framed, faulted }) && ready;
  const pausedPicture = ready && !playing && framed && !player.buffering && !player.ended;
  const multiview = onMultiview && multiviewStation(showing);
  const playLabel = usePlayLabel(playing);

  const controls = (
    <ControlRow
      menu={picks.menu}
      doze={session.doze}
      feed={loungeFeed(showing.kind)}
      inline={station !== null}
      onOpen={setOpen}
      onLand={() => focus.note('row')}
      onMultiview={multiview ? () => onMultiview(multiview) : undefined}
    />
  );
  const bars = () => {
    if (station) {
      return (
        <AiringBars station={station} controls={controls} focus={focus} playing={playing} setPlaying={setPlaying} />
      );
    }
    if (live) {
      return (
        <>
          {controls}
          <SeekKnob
            ref={focus.knob}
            first={!focus.pillClaims()}
            label={playLabel}
            onFocus={() => focus.note('live')}
            onPress={() => setPlaying(!playing)}
          >
            <EventBar time={time} />
          </SeekKnob>
          <TimeRow time={time} />
        </>
      );
    }
    return (
      <>
        {controls}
        <SeekRow
          focus={focus}
          seek={seek}
          time={time}
          marker={edge?.share ?? null}
          playing={playing}
          setPlaying={setPlaying}
        />
        <TimeRow time={time} />
        <SeekPeeks frames={player.peek} seek={seek} time={time} />
      </>
    );
  };

  return (
    <View style={styles.ground}>
      {url && !faulted && (
        <SightSignal
          {...signal}
          key={`${url}:${attempt}`}
          ref={player.signalRef as RefObject<SightHandle | null>}
          uri={url}
          engine={player.engineWish}
          audio
          paused={!playing}
          resizeMode="contain"
          bufferConfig={player.buffer}
          tags={player.tags}
          spinner={false}
          style={StyleSheet.absoluteFill}
          onProgress={landing.onProgress}
          onEnd={player.onEnd}
          onFail={player.onFail}
          vlcOnError={player.vlcOnError}
          onWatch={player.onWatch}
          onFirstFrame={player.onFirstFrame}
          onBuffer={player.onBuffer}
          onLoadStart={player.onLoadStart}
        />
      )}
      {(!framed || faulted) && <ProjectorBackdrop url={showing.backdropUrl} shade={!ready} />}
      {hinted && (
        <View pointerEvents="none" style={styles.hint}>
          <BufferHint large look="media" stalled={player.stalled} />
        </View>
      )}
      {pausedPicture && !dial.open && <LoungePauseDisc />}
      {!ready && (
        <LoungeRecovery
          key={phase.kind}
          fault={faulted ? phase.fault : undefined}
          slow={phase.kind === 'loading' && phase.slow}
          held={false}
          onRetry={player.retry}
          onBack={onClose}
        />
      )}
      {ready && !dial.open && shown && (
        <>
          <TopBox
            showing={showing}
            neighbours={neighbours}
            edgeAction={edgeAction}
            focus={focus}
            onShowing={onShowing}
          />
          <LowerChrome>{bars()}</LowerChrome>
        </>
      )}
      {ready && !dial.open && !shown && (
        <>
          <Focusable
            ring={false}
            hasTVPreferredFocus={!cue}
            style={StyleSheet.absoluteFill}
            onFocus={() => seek.scanEnd()}
            onPress={() => {
              setPlaying(false);
              keys.openChrome();
            }}
          />
          {cue && (
            <LoungeCueBadge
              label={cue.label}
              icon={cue.icon}
              hasTVPreferredFocus
              onPress={() => {
                chrome.takeSelect();
                cue.run();
              }}
            />
          )}
        </>
      )}
      {dial.open && drawDial && onShowing && station && (
        <DialLayer>
          {drawDial({
            station,
            pick: (other) => {
              dial.close();
              chrome.takeSelect();
              onShowing(other);
            },
            close: () => {
              dial.close();
              chrome.takeSelect();
            },
            stir: dial.stir,
          })}
        </DialLayer>
      )}
      <PickDialogs
        picks={picks}
        open={picking ? open : null}
        onClose={closePick}
        doze={session.doze}
        onDoze={doze.pick}
      />
    </View>
  );
}

/** The back key comes here while the player stands, and never passes it. */
function useBackGuard(given: BackGuard | undefined, back: () => void): void {
  const around = useContext(BackGuardContext);
  const guard = given ?? around;
  const latest = useRef(back);
  latest.current = back;
  useEffect(() => {
    if (!guard) return;
    const before = guard.current;
    const own = () => {
      latest.current();
      return true;
    };
    guard.current = own;
    return () => {
      if (guard.current === own) guard.current = before;
    };
  }, [guard]);
}

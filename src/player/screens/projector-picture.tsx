import { useMemo } from 'react';
import { PixelRatio, StyleSheet } from 'react-native';
import type { ProjectorState } from '../engine/projector.types';
import { SightSignal } from '../engine/signal/sight-signal';

/** Captions stand this far above the bottom edge while the controls are shown: who pauses to read one must see it. */
const CAPTIONS_ABOVE_CONTROLS = 210;

export interface ProjectorPictureProps {
  url: string;
  player: ProjectorState;
  /** The controls are shown. */
  controls: boolean;
  onProgress: ProjectorState['onProgress'];
}

/** The player's stream on the surface. */
export function ProjectorPicture({ url, player, controls, onProgress }: ProjectorPictureProps) {
  const { subtitleStyle } = player.signal;
  const captions = useMemo(
    () => (controls ? { ...subtitleStyle, paddingBottom: CAPTIONS_ABOVE_CONTROLS * PixelRatio.get() } : subtitleStyle),
    [controls, subtitleStyle],
  );
  return (
    <SightSignal
      {...player.signal}
      ref={player.signalRef}
      uri={url}
      engine={player.engineWish}
      audio
      paused={!player.playing}
      resizeMode="contain"
      bufferConfig={player.buffer}
      subtitleStyle={captions}
      tags={player.tags}
      spinner={false}
      style={StyleSheet.absoluteFill}
      onProgress={onProgress}
      onEnd={player.onEnd}
      onFail={player.onFail}
      vlcOnError={player.vlcOnError}
      onWatch={player.onWatch}
      onFirstFrame={player.onFirstFrame}
      onBuffer={player.onBuffer}
      onLoadStart={player.onLoadStart}
    />
  );
}

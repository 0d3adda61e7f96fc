import { useMemo } from 'react';
import { PixelRatio, StyleSheet } from 'react-native';
import type { ProjectorState } from '../engine/projector.types';
import { SightSignal } from '../engine/signal/sight-signal';
import type { SightSignalProps } from '../engine/signal/sight-signal.types';

type Outside = 'background' | 'metadata' | 'onPlayState' | 'onPictureInPicture' | 'onExternalPlayback';

interface ProjectorPictureProps extends Pick<SightSignalProps, Outside> {
  url: string;
  player: ProjectorState;
  /** How much of the picture the controls cover at its lower edge: captions stand above them. */
  covered: number;
  onProgress: ProjectorState['onProgress'];
}

/** The player's stream on the surface. */
export function ProjectorPicture({ url, player, covered, onProgress, ...outside }: ProjectorPictureProps) {
  const { subtitleStyle } = player.signal;
  const captions = useMemo(
    () => ({ ...subtitleStyle, paddingBottom: Math.max(subtitleStyle.paddingBottom, covered * PixelRatio.get()) }),
    [covered, subtitleStyle],
  );
  return (
    <SightSignal
      {...player.signal}
      {...outside}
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

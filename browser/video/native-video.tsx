import { useEffect, useImperativeHandle, useRef, useState } from 'react';
import type { NativeVideoProps } from '@/device';
import { PixelRatio } from '../react-native/screen-size';
import type { StreamEvents } from './stream-player';
import { useScreen, VideoBox } from './video-box';

const TICK_MS = 250;

/** The system's media engine, played by a video element. */
export function NativeVideo(props: NativeVideoProps) {
  const latest = useRef(props);
  latest.current = props;
  const [events] = useState<StreamEvents>(() => {
    const tell = () => latest.current;
    const tellTracks = () => {
      tell().onAudioTracks?.({ audioTracks: screen.player.audioTracks() });
      tell().onTextTracks?.({ textTracks: screen.player.textTracks() });
      tell().onVideoTracks?.({ videoTracks: screen.player.videoTracks() });
    };
    return {
      loadStart: (target) => tell().onLoadStart?.({ target }),
      loaded: () => {
        const { video } = screen.player;
        const place = screen.player.place();
        tell().onLoad?.({
          naturalSize: { width: video.videoWidth, height: video.videoHeight },
          currentTime: place?.position ?? 0,
          duration: place?.duration ?? (Number.isFinite(video.duration) ? video.duration : 0),
          audioTracks: screen.player.audioTracks(),
          textTracks: screen.player.textTracks(),
          videoTracks: screen.player.videoTracks(),
        });
      },
      tracksChanged: tellTracks,
      frame: () => tell().onReadyForDisplay?.(),
      buffering: (isBuffering) => tell().onBuffer?.({ isBuffering }),
      playing: (isPlaying) => tell().onPlaybackStateChanged?.({ isPlaying, isSeeking: screen.player.video.seeking }),
      bandwidth: (bitrate, { width, height }) => {
        if (tell().reportBandwidth) tell().onBandwidthUpdate?.({ bitrate, width, height });
      },
      seeked: () => tell().onSeek?.({ currentTime: screen.player.place()?.position }),
      ended: () => tell().onEnd?.(),
      failed: (error) => tell().onError?.({ error }),
    };
  });
  const { screen, keep } = useScreen(events);
  const { player, captions } = screen;
  const { source, paused, muted, rate = 1, resizeMode, subtitleStyle, playInBackground = false } = props;
  const { selectedAudioTrack, selectedTextTrack, selectedVideoTrack, maxBitRate = 0 } = props;

  useImperativeHandle(props.ref, () => ({ seek: (sec, toleranceMs = 0) => player.seek(sec, toleranceMs / 1000) }), [
    player,
  ]);

  useEffect(() => player.setMuted(muted), [player, muted]);
  useEffect(() => {
    player.video.playbackRate = rate;
    player.video.defaultPlaybackRate = rate;
  }, [player, rate]);
  useEffect(() => {
    player.video.style.objectFit = resizeMode;
  }, [player, resizeMode]);
  useEffect(
    () =>
      player.setPicks({
        audio: selectedAudioTrack,
        text: selectedTextTrack,
        video: selectedVideoTrack,
        cap: maxBitRate,
      }),
    [player, selectedAudioTrack, selectedTextTrack, selectedVideoTrack, maxBitRate],
  );
  useEffect(() => {
    const { fontSize = 40, paddingBottom = 0 } = subtitleStyle ?? {};
    captions.set({ fontSize, lift: paddingBottom / PixelRatio.get(), delayMs: 0 });
  }, [captions, subtitleStyle]);
  useEffect(() => {
    void player.load({
      uri: source.uri,
      headers: source.headers ?? {},
      buffer: source.bufferConfig ?? {},
      startSec: (source.startPosition ?? 0) / 1000,
    });
  }, [player, source]);
  useEffect(() => {
    const apply = () => player.setPaused(paused || (document.hidden && !playInBackground));
    apply();
    document.addEventListener('visibilitychange', apply);
    return () => document.removeEventListener('visibilitychange', apply);
  }, [player, paused, playInBackground]);

  const { progressUpdateInterval: tickMs = TICK_MS } = props;
  useEffect(() => {
    let told = Number.NaN;
    const timer = setInterval(() => {
      const place = player.place();
      // A picture that stands still is no progress.
      if (!place || place.position === told) return;
      told = place.position;
      latest.current.onProgress?.({
        currentTime: place.position,
        seekableDuration: place.duration,
        playableDuration: place.playable,
      });
    }, tickMs);
    return () => clearInterval(timer);
  }, [player, tickMs]);

  return <VideoBox keep={keep} style={props.style} />;
}

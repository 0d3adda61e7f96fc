import type { PlaybackSupport, VideoEngines } from '@/device';
import { readFetchLog } from './fetch-record';
import { LateNativeVideo, LateVlcVideo, loadEngines } from './late-engines';
import { sharePlaylist } from './shared-playlist';

declare global {
  /** For the browser's console, before anything plays: `hdrScreen = true` makes it a television that shows HDR. */
  var hdrScreen: boolean | undefined;
}

async function playbackSupport(): Promise<PlaybackSupport> {
  const shows = globalThis.hdrScreen ?? matchMedia('(video-dynamic-range: high)').matches;
  const decodes = globalThis.hdrScreen ?? MediaSource.isTypeSupported('video/mp4; codecs="hvc1.2.4.L153.B0"');
  return {
    hdr10Display: shows,
    videoDecoders: [{ hardwareAccelerated: true, main10Hevc: decodes, mimeTypes: ['video/hevc'] }],
  };
}

export const video: VideoEngines = {
  Native: LateNativeVideo,
  Vlc: LateVlcVideo,
  hasPictureWindow: typeof document !== 'undefined' && Boolean(document.pictureInPictureEnabled),
  playbackSupport,
  readFetchLog,
  warmUp: () => void loadEngines().catch(() => {}),
  sharePlaylist,
};

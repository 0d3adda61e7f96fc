import { loadLibrary, streamConfig } from '../video/hls-loader';

const STREAM = 'https://play.demo.test/film/trial-plain/master.m3u8';
/** What the application asks for before a film begins. */
const BUFFER = { maxBufferMs: 50_000, bufferForPlaybackMs: 5000, initialBitrate: 8_000_000 };

declare global {
  /** Milliseconds from the key to the playing picture. */
  var startMs: number | undefined;
}

/** Nothing but a video element and the stream library, which is loaded already when the key is pressed. */
export async function drawBarePlayer(root: HTMLElement): Promise<void> {
  const Hls = await loadLibrary();
  const video = document.createElement('video');
  video.style.cssText = 'width:100%;height:100vh';
  root.append(video);
  window.addEventListener('keydown', ({ timeStamp }) => {
    const hls = new Hls(streamConfig(Hls, 0, { headers: {}, buffer: BUFFER, startSec: 0 }));
    const enough = () => {
      const { buffered } = video;
      return buffered.length > 0 && buffered.end(0) * 1000 >= BUFFER.bufferForPlaybackMs;
    };
    video.addEventListener('progress', () => {
      if (video.paused && enough()) void video.play();
    });
    video.addEventListener('playing', () => {
      globalThis.startMs = performance.now() - timeStamp;
    });
    hls.loadSource(STREAM);
    hls.attachMedia(video);
  });
  root.dataset.ready = 'true';
}

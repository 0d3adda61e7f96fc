import Hls from 'hls.js';
import { streamConfig } from '../video/hls-loader';

/** The film that the application plays, too. */
const STREAM = 'https://play.demo.test/film/f1252/master.m3u8';
/** What the application asks for before a film begins. */
const BUFFER = { maxBufferMs: 50_000, bufferForPlaybackMs: 5000, initialBitrate: 8_000_000 };

/**
 * Nothing but a video element and the stream library, which is loaded already when a key is pressed. Escape ends the
 * film, any other key starts it.
 */
export function drawBarePlayer(root: HTMLElement): void {
  const video = document.createElement('video');
  video.style.cssText = 'width:100%;height:100vh';
  root.append(video);
  let end = () => {};
  window.addEventListener('keydown', ({ key }) => {
    end();
    if (key === 'Escape') return;
    const hls = new Hls(streamConfig(0, { headers: {}, buffer: BUFFER, startSec: 0 }));
    const enough = () => {
      const { buffered } = video;
      return buffered.length > 0 && buffered.end(0) * 1000 >= BUFFER.bufferForPlaybackMs;
    };
    hls.on(Hls.Events.FRAG_BUFFERED, () => {
      if (video.paused && enough()) void video.play();
    });
    hls.loadSource(STREAM);
    hls.attachMedia(video);
    end = () => hls.destroy();
  });
  root.dataset.ready = 'true';
}

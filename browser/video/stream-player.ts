import type Hls from 'hls.js';
import type { BufferRecord, EngineAudioTrack, EngineTrackPick, EngineVideoTrack } from '@/device';
import { isAbsoluteHttp, servedAddress } from '../device/address';
import { elementFault, FAULT, fault, type MediaFault, streamFault } from './hls-faults';
import { loadLibrary, streamConfig } from './hls-loader';

const IS_PLAYLIST = /^data:application\/vnd\.apple\.mpegurl|\.m3u8?(?=$|[?#])/i;
/** Closer to the end than this there is nothing left to play. */
const END_SEC = 0.1;
/** How far behind the window's start a live picture may fall before it is lost. */
const BEHIND_SEC = 1;

export interface StreamSource {
  uri: string;
  headers: Record<string, string>;
  buffer: BufferRecord;
  startSec: number;
}

/** What a player tells; both engine views put it into their own words. */
export interface StreamEvents {
  loadStart(tag: number): void;
  loaded(): void;
  tracksChanged(): void;
  frame(): void;
  buffering(on: boolean): void;
  playing(on: boolean): void;
  bandwidth(bps: number, size: { width?: number; height?: number }): void;
  seeked(): void;
  ended(): void;
  failed(fault: MediaFault): void;
}

let lastTag = 0;

/** Plays one stream at a time in a video element. Positions count from the start of what can be reached. */
export class StreamPlayer {
  readonly video: HTMLVideoElement;
  readonly #events: StreamEvents;
  #source: StreamSource | null = null;
  #hls: Hls | null = null;
  #tag = 0;
  #wantsPlay = false;
  #wantsMuted = false;
  /** Playback waits until enough is there. */
  #holding = true;
  #buffering = false;
  #live = false;
  #loaded = false;
  /** The end was told; a seek takes it back. */
  #over = false;
  #picks: { audio?: EngineTrackPick; text?: EngineTrackPick; video?: EngineTrackPick; cap: number } = { cap: 0 };

  constructor(video: HTMLVideoElement, events: StreamEvents) {
    this.video = video;
    this.#events = events;
    video.playsInline = true;
    video.disableRemotePlayback = true;
    const on = (name: keyof HTMLMediaElementEventMap, act: () => void) => video.addEventListener(name, act);
    on('loadedmetadata', () => this.#tellLoaded());
    on('progress', () => this.#advance());
    on('canplay', () => this.#advance());
    on('canplaythrough', () => this.#advance());
    on('playing', () => {
      this.#setBuffering(false);
      this.#events.playing(true);
    });
    on('pause', () => this.#events.playing(false));
    on('waiting', () => this.#stall());
    on('seeked', () => {
      this.#events.seeked();
      this.#advance();
    });
    on('ended', () => this.#end());
    on('error', () => {
      // The element also complains while it is emptied.
      if (video.error && this.#source) this.#fail(elementFault(video.error));
    });
  }

  async load(source: StreamSource): Promise<void> {
    this.#unload();
    this.#source = source;
    const tag = ++lastTag;
    this.#tag = tag;
    this.#events.loadStart(tag);
    this.#setBuffering(true);
    const { uri } = source;
    if (!isAbsoluteHttp(uri) && !uri.startsWith('data:')) {
      queueMicrotask(() => {
        if (tag === this.#tag) this.#fail(fault(FAULT.unsupported, 'This engine has no way to open the address'));
      });
      return;
    }
    this.#watchFrame(tag);
    if (!IS_PLAYLIST.test(uri)) {
      this.video.src = servedAddress(uri);
      this.video.currentTime = source.startSec;
      return;
    }
    const library = await loadLibrary();
    if (tag === this.#tag) this.#open(library, source);
  }

  #open(library: typeof Hls, source: StreamSource): void {
    const { Events } = library;
    const hls = new library(streamConfig(library, this.#tag, source));
    this.#hls = hls;
    hls.subtitleDisplay = false;
    hls.on(Events.LEVEL_LOADED, (_, { details }) => {
      this.#live = details.live;
    });
    hls.on(Events.MANIFEST_PARSED, () => {
      this.#choose();
      this.#tellLoaded();
    });
    for (const event of [
      Events.AUDIO_TRACKS_UPDATED,
      Events.AUDIO_TRACK_SWITCHED,
      Events.SUBTITLE_TRACKS_UPDATED,
      Events.SUBTITLE_TRACK_SWITCH,
      Events.LEVEL_SWITCHED,
    ]) {
      hls.on(event, () => {
        if (this.#loaded) this.#events.tracksChanged();
      });
    }
    hls.on(Events.FRAG_BUFFERED, (_, { frag }) => {
      const level = hls.levels[frag.level];
      if (frag.type === 'main') this.#events.bandwidth(Math.round(hls.bandwidthEstimate), level ?? {});
      this.#advance();
    });
    hls.on(Events.ERROR, (_, data) => {
      if (data.fatal) this.#fail(streamFault(data));
    });
    hls.loadSource(source.uri);
    hls.attachMedia(this.video);
  }

  close(): void {
    this.#unload();
    this.#tag = 0;
  }

  #unload(): void {
    this.#source = null;
    this.#hls?.destroy();
    this.#hls = null;
    this.#holding = true;
    this.#live = false;
    this.#loaded = false;
    this.#over = false;
    if (this.video.getAttribute('src')) {
      this.video.removeAttribute('src');
      this.video.load();
    }
  }

  // Where it stands.

  get #start(): number {
    const { seekable } = this.video;
    return this.#live && seekable.length > 0 ? seekable.start(0) : 0;
  }

  get #length(): number {
    const { seekable, duration } = this.video;
    if (!this.#live) return Number.isFinite(duration) ? duration : 0;
    return seekable.length > 0 ? seekable.end(seekable.length - 1) - seekable.start(0) : 0;
  }

  /** The end of what can be played without a gap from here on. */
  get #bufferedEnd(): number {
    const { buffered, currentTime } = this.video;
    for (let range = 0; range < buffered.length; range++) {
      if (buffered.start(range) <= currentTime + END_SEC && buffered.end(range) > currentTime)
        return buffered.end(range);
    }
    return currentTime;
  }

  /** Seconds; null before there is anything to see. */
  place(): { position: number; duration: number; playable: number } | null {
    if (this.video.readyState < HTMLMediaElement.HAVE_CURRENT_DATA) return null;
    const start = this.#start;
    return {
      position: Math.max(0, this.video.currentTime - start),
      duration: this.#length,
      playable: this.#bufferedEnd - start,
    };
  }

  // Orders.

  seek(sec: number): void {
    this.#over = false;
    this.#holding = true;
    this.video.currentTime = this.#start + sec;
    this.#advance();
  }

  setPaused(paused: boolean): void {
    this.#wantsPlay = !paused;
    if (paused) this.video.pause();
    else this.#advance();
  }

  setMuted(muted: boolean): void {
    this.#wantsMuted = muted;
    this.video.muted = muted;
  }

  setPicks(picks: { audio?: EngineTrackPick; text?: EngineTrackPick; video?: EngineTrackPick; cap: number }): void {
    this.#picks = picks;
    this.#choose();
  }

  #choose(): void {
    const hls = this.#hls;
    if (!hls || hls.levels.length === 0) return;
    const { audio, text, video, cap } = this.#picks;
    const voice = chosen(audio, hls.audioTracks);
    if (voice >= 0 && voice !== hls.audioTrack) hls.audioTrack = voice;
    if (text && text.type !== 'system') hls.subtitleTrack = chosen(text, hls.subtitleTracks);
    const level =
      video?.type === 'resolution' ? hls.levels.findIndex(({ height }) => height === Number(video.value)) : -1;
    hls.nextLevel = video?.type === 'index' ? Number(video.value) : level;
    const below = hls.levels.flatMap(({ bitrate }, place) => (bitrate <= cap ? [place] : []));
    hls.autoLevelCapping = cap > 0 ? Math.max(0, ...below) : -1;
  }

  // What it tells.

  audioTracks(): EngineAudioTrack[] {
    const hls = this.#hls;
    return (hls?.audioTracks ?? []).map(({ name, lang }, index) => ({
      index,
      title: name,
      language: lang,
      selected: index === hls?.audioTrack,
    }));
  }

  textTracks(): EngineAudioTrack[] {
    const hls = this.#hls;
    return (hls?.subtitleTracks ?? []).map(({ name, lang }, index) => ({
      index,
      title: name,
      language: lang,
      selected: index === hls?.subtitleTrack,
    }));
  }

  /** Always the whole ladder: a track that a cap hides would leave the viewer's menu, and the cap with it. */
  videoTracks(): EngineVideoTrack[] {
    const hls = this.#hls;
    return (hls?.levels ?? []).map(({ width, height, bitrate, codecs }, index) => ({
      index,
      width,
      height,
      bitrate,
      codecs,
      selected: index === hls?.currentLevel,
    }));
  }

  #tellLoaded(): void {
    const ready = this.video.readyState >= HTMLMediaElement.HAVE_METADATA;
    if (this.#loaded || !ready || (this.#hls && this.#hls.levels.length === 0)) return;
    this.#loaded = true;
    this.#events.loaded();
  }

  #watchFrame(tag: number): void {
    this.video.requestVideoFrameCallback(() => {
      if (tag === this.#tag) this.#events.frame();
    });
  }

  #setBuffering(on: boolean): void {
    if (on === this.#buffering) return;
    this.#buffering = on;
    this.#events.buffering(on);
  }

  #stall(): void {
    if (!this.#source) return;
    this.#holding = true;
    this.#setBuffering(true);
  }

  /** Enough media for the start, or all that is left. */
  #enough(): boolean {
    const { buffer } = this.#source ?? {};
    const wanted = (buffer?.bufferForPlaybackMs ?? 0) / 1000;
    const left = this.#start + this.#length - this.video.currentTime - END_SEC;
    return this.#bufferedEnd - this.video.currentTime >= Math.min(wanted, left);
  }

  #advance(): void {
    const { video } = this;
    if (!this.#source || !this.#wantsPlay || this.#over || video.readyState < HTMLMediaElement.HAVE_CURRENT_DATA)
      return;
    if (this.#live && video.currentTime < this.#start - BEHIND_SEC) {
      this.#fail(fault(FAULT.behindLiveWindow, 'The playback fell behind the live window'));
      return;
    }
    // A browser that is asked to play at the end begins again.
    if (!this.#live && this.#length > 0 && this.#length - video.currentTime < END_SEC) {
      this.#end();
      return;
    }
    if (this.#holding && !this.#enough()) {
      video.pause();
      this.#setBuffering(true);
      return;
    }
    this.#holding = false;
    if (video.paused) void this.#play();
  }

  async #play(): Promise<void> {
    const { video } = this;
    try {
      await video.play();
    } catch (error) {
      if ((error as Error).name !== 'NotAllowedError' || video.muted) return;
      // Before the first key press a page may play, but not be heard.
      video.muted = true;
      const unmute = () => {
        video.muted = this.#wantsMuted;
      };
      window.addEventListener('keydown', unmute, { once: true, capture: true });
      await video.play().catch(() => {});
    }
  }

  #end(): void {
    if (this.#over) return;
    this.#over = true;
    this.#setBuffering(false);
    this.#events.ended();
  }

  #fail(found: MediaFault): void {
    this.#unload();
    this.#events.failed(found);
  }
}

/** The place of the wanted track in a list, or -1. */
function chosen(pick: EngineTrackPick | undefined, tracks: readonly { name?: string; lang?: string }[]): number {
  if (pick?.type === 'index') return Number(pick.value);
  if (pick?.type === 'language') return tracks.findIndex(({ lang }) => lang === pick.value);
  if (pick?.type === 'title') return tracks.findIndex(({ name }) => name === pick.value);
  return -1;
}

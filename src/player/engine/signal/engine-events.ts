import type { BufferRecord, EngineAudioTrack, EngineVideoTrack, NativeErrorEvent, NativeLoadEvent } from '@/device';
import type { PlayEngine } from '../playback.types';
import type { TrackPick } from './track-pick.types';

/** The start bit rate where the owner gives none, in bits per second. */
const LIBRARY_START_BPS = 1_000_000;

export interface TrackRow {
  /** The engine's own number of the track. */
  index: number;
  title: string | null;
  language: string | null;
  selected: boolean;
}

export interface VideoTrackRow extends TrackRow {
  width: number | null;
  height: number | null;
  bitrate: number | null;
}

export interface EngineTracks {
  audio: readonly TrackRow[];
  text: readonly TrackRow[];
  video: readonly VideoTrackRow[];
}

export const NO_TRACKS: EngineTracks = { audio: [], text: [], video: [] };

/** Why an engine failed. The second engine tells nothing but that it did. */
export interface SignalFault {
  engine: PlayEngine;
  /** A picture had been seen before. */
  framed: boolean;
  code?: string;
  text?: string;
  trace?: string;
  domain?: string;
}

const filled = (text: string | null | undefined) => (text?.trim() ? text : null);
const positive = (value: unknown) => (typeof value === 'number' && Number.isFinite(value) && value > 0 ? value : null);

export function nativeTrackRows(tracks: readonly EngineAudioTrack[] | null | undefined): TrackRow[] {
  return (tracks ?? []).map(({ index, title, language, selected }) => ({
    index,
    title: filled(title),
    language: filled(language),
    selected: selected === true,
  }));
}

export function nativeVideoRows(tracks: readonly EngineVideoTrack[] | null | undefined): VideoTrackRow[] {
  const rows = nativeTrackRows(tracks);
  return (tracks ?? []).map(({ width, height, bitrate }, place) => ({
    ...(rows[place] as TrackRow),
    width: positive(width),
    height: positive(height),
    bitrate: positive(bitrate),
  }));
}

export function nativeTracks({ audioTracks, textTracks, videoTracks }: Partial<NativeLoadEvent>): EngineTracks {
  return {
    audio: nativeTrackRows(audioTracks),
    text: nativeTrackRows(textTracks),
    video: nativeVideoRows(videoTracks),
  };
}

interface VlcTrack {
  id: number;
  name?: string | null;
}

/** The second engine knows no languages; its entry for "no track" has a negative id. */
export function vlcTracks(
  event: { audioTracks?: readonly VlcTrack[]; textTracks?: readonly VlcTrack[] },
  asked: { audio: number | undefined; text: number | undefined },
): EngineTracks {
  const rows = (tracks: readonly VlcTrack[] | undefined, chosen: number | undefined) =>
    (tracks ?? [])
      .filter(({ id }) => typeof id === 'number' && id >= 0)
      .map(({ id, name }) => ({ index: id, title: filled(name), language: null, selected: id === chosen }));
  return { audio: rows(event.audioTracks, asked.audio), text: rows(event.textTracks, asked.text), video: [] };
}

export function vlcTrackId(pick: TrackPick | undefined): number | undefined {
  if (pick?.type === 'disabled') return -1;
  return pick?.type === 'index' ? Number(pick.value) : undefined;
}

export function loadedCodecs(tracks: readonly { codecs?: string | null }[] | null | undefined): string[] {
  const names = (tracks ?? []).flatMap(({ codecs }) => (codecs ?? '').split(',').map((name) => name.trim()));
  return [...new Set(names.filter(Boolean))];
}

/** The system engine always learns from which bit rate to start. */
export function meterSeed(record: BufferRecord | undefined): BufferRecord {
  return record?.initialBitrate == null ? { ...record, initialBitrate: LIBRARY_START_BPS } : record;
}

/** Answers whether a value differs from the one before. */
export function stallLatch(): (value: boolean) => boolean {
  let last: boolean | undefined;
  return (value) => {
    const changed = value !== last;
    last = value;
    return changed;
  };
}

export function vlcBuffering({ bufferRate }: { bufferRate?: number }): boolean {
  return !(Number.isFinite(bufferRate) && (bufferRate as number) >= 100);
}

export function nativeSignalError(event: NativeErrorEvent, framed: boolean): SignalFault {
  const error: Record<string, unknown> = event.error && typeof event.error === 'object' ? { ...event.error } : {};
  const read = (name: string): string | undefined => {
    const value = error[name];
    if (typeof value === 'number' && Number.isFinite(value)) return String(value);
    return typeof value === 'string' ? value.trim() || undefined : undefined;
  };
  const texts = ['errorString', 'errorException', 'localizedDescription', 'localizedFailureReason', 'error'];
  const found = {
    code: read('errorCode') ?? read('code'),
    text: texts.map(read).filter(Boolean).join(' | ') || undefined,
    trace: read('errorStackTrace'),
    domain: read('domain'),
  };
  return {
    engine: 'native',
    framed,
    ...Object.fromEntries(Object.entries(found).filter(([, value]) => value !== undefined)),
  };
}

export function loadTag({ target }: { target?: unknown }): number | undefined {
  return typeof target === 'number' && Number.isFinite(target) ? target : undefined;
}

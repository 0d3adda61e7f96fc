import { type FetchHandle, fetchText, type Headers } from './fetch-handle';
import { resolveUri } from './resolve-uri';

const TRACK = 'thumbs/thumbs.vtt';
const CUE_TIME = /^(?:(\d+):)?(\d+):(\d+)(?:[.,](\d+))?$/;
const REGION = /^xywh=(?:pixel:)?(\d+),(\d+),(\d+),(\d+)$/;

/** One thumbnail: a region of a picture, or the whole of it when the region is empty. */
export interface PeekFrame {
  /** Seconds. */
  from: number;
  to: number;
  url: string;
  /** Pixels. */
  x: number;
  y: number;
  w: number;
  h: number;
}

export const NO_PEEK: readonly PeekFrame[] = [];

/** The thumbnail track lies beside the master, but only where the stream has single pictures. */
export function peekTrackUrl(link: string | null | undefined, keyframes: number): string | null {
  return link && keyframes >= 1 && /\.m3u8(?:\?|$)/i.test(link) ? resolveUri(TRACK, link) : null;
}

function cueTime(text: string): number {
  const [whole, hours = 0, minutes, seconds, fraction = ''] = CUE_TIME.exec(text.trim()) ?? [];
  if (!whole) return Number.NaN;
  return Number(hours) * 3600 + Number(minutes) * 60 + Number(seconds) + Number(`0.${fraction || 0}`);
}

function readPeekCue(lines: readonly string[], baseUrl: string): PeekFrame | null {
  const timing = lines.findIndex((line) => line.includes('-->'));
  const [start = '', end = ''] = lines[timing]?.split('-->') ?? [];
  const from = cueTime(start);
  const payload = lines.slice(timing + 1).find((line) => line.trim());
  if (timing < 0 || Number.isNaN(from) || !payload) return null;
  const [address, fragment] = payload.trim().split('#');
  if (!address) return null;
  const frame = { from, to: cueTime(end.trim().split(/\s+/)[0] ?? ''), url: resolveUri(address, baseUrl) };
  if (fragment === undefined) return { ...frame, x: 0, y: 0, w: 0, h: 0 };
  const [, x, y, w, h] = (REGION.exec(fragment) ?? []).map(Number);
  return w && h ? { ...frame, x: x as number, y: y as number, w, h } : null;
}

export function parsePeekTrack(text: string, baseUrl: string): PeekFrame[] {
  const frames = text
    .replace(/^\uFEFF/, '')
    .replace(/\r\n?/g, '\n')
    .split(/\n[ \t]*\n/)
    .map((block) => readPeekCue(block.split('\n'), baseUrl))
    .filter((frame) => frame !== null)
    .sort((one, other) => one.from - other.from);
  return frames.map((frame, place) => {
    if (frame.to > frame.from) return frame;
    return { ...frame, to: Math.max(frame.from, frames[place + 1]?.from ?? frame.from) };
  });
}

export function loadPeek(url: string, headers: Headers): FetchHandle<PeekFrame[]> {
  const { result, cancel } = fetchText(url, headers);
  return { result: result.then((text) => (text === null ? null : parsePeekTrack(text, url))), cancel };
}

/** The thumbnail for a second, or -1 when there is none. In a gap the nearer one counts. */
export function peekAt(frames: readonly PeekFrame[], sec: number): number {
  if (frames.length === 0 || !Number.isFinite(sec)) return -1;
  let low = 0;
  let high = frames.length - 1;
  while (low < high) {
    const middle = Math.ceil((low + high) / 2);
    if ((frames[middle] as PeekFrame).from <= sec) low = middle;
    else high = middle - 1;
  }
  const { to } = frames[low] as PeekFrame;
  const next = frames[low + 1];
  return next && sec >= to && sec - to > next.from - sec ? low + 1 : low;
}

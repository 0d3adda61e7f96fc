import { utf8Bytes } from '@/foundation';
import type { SightInput } from './sights.types';

const CODE_PREFIX = 'CAM1.';
const ALPHABET = 'ABCDEFGHIJKLMNOPQRSTUVWXYZabcdefghijklmnopqrstuvwxyz0123456789-_';
const STREAM_ADDRESS = /^(?:rtsps?|rtmp|https?):\/\/\S+$/i;
const HIGHEST_CHARACTER = 0x10ffff;

function encodeBody(bytes: readonly number[]): string {
  let body = '';
  for (let place = 0; place < bytes.length; place += 3) {
    const [first = 0, second = 0, third = 0] = bytes.slice(place, place + 3);
    const group = (first << 16) | (second << 8) | third;
    const characters = Math.min(3, bytes.length - place) + 1;
    for (let index = 0; index < characters; index++) body += ALPHABET[(group >> (18 - 6 * index)) & 63];
  }
  return body;
}

function decodeBody(body: string): number[] | null {
  const bytes: number[] = [];
  let waiting = 0;
  let bits = 0;
  for (const character of body) {
    const value = ALPHABET.indexOf(character);
    if (value < 0) return null;
    waiting = ((waiting << 6) | value) & 0xffff;
    bits += 6;
    if (bits >= 8) {
      bits -= 8;
      bytes.push((waiting >> bits) & 255);
    }
  }
  return bytes;
}

/** Null for bytes that are no UTF-8. */
function readUtf8(bytes: readonly number[]): string | null {
  let text = '';
  for (let place = 0; place < bytes.length; ) {
    const lead = bytes[place++] as number;
    const more = lead < 0x80 ? 0 : lead >> 5 === 6 ? 1 : lead >> 4 === 14 ? 2 : lead >> 3 === 30 ? 3 : -1;
    if (more < 0) return null;
    let point = more === 0 ? lead : lead & (63 >> more);
    for (let index = 0; index < more; index++) {
      const next = bytes[place++];
      if (next === undefined || next >> 6 !== 2) return null;
      point = (point << 6) | (next & 63);
    }
    if (point > HIGHEST_CHARACTER) return null;
    text += String.fromCodePoint(point);
  }
  return text;
}

/** The text with which a camera is passed on. */
export function buildSightCode(name: string, url: string): string {
  return CODE_PREFIX + encodeBody(utf8Bytes(`${name.replaceAll('|', ' ').trim()}|${url.trim()}`));
}

/** "Camera" when the address names nobody and no host. */
export function defaultNameFor(url: string): string {
  return /^[a-z]+:\/\/([^/?#:]+)/i.exec(url)?.[1] ?? 'Camera';
}

function readCode(code: string): SightInput | null {
  const bytes = decodeBody(code.slice(CODE_PREFIX.length));
  const payload = bytes && readUtf8(bytes);
  const bar = payload?.indexOf('|') ?? -1;
  if (!payload || bar < 0) return null;
  const url = payload.slice(bar + 1).trim();
  if (!STREAM_ADDRESS.test(url)) return null;
  return { name: payload.slice(0, bar).trim() || defaultNameFor(url), url, code };
}

function readRecord(text: string): SightInput | null {
  try {
    const { url: given, name } = JSON.parse(text);
    const url = typeof given === 'string' ? given.trim() : '';
    if (!STREAM_ADDRESS.test(url)) return null;
    return { name: (typeof name === 'string' && name.trim()) || defaultNameFor(url), url };
  } catch {
    return null;
  }
}

/** Reads a share code, a small JSON record or a stream address, each also behind "camera://". */
export function parseSightCode(typed: string): SightInput | null {
  const text = typed.trim().replace(/^camera:\/\//i, '');
  if (text.startsWith(CODE_PREFIX)) return readCode(text);
  if (text.startsWith('{')) return readRecord(text);
  return STREAM_ADDRESS.test(text) ? { name: defaultNameFor(text), url: text } : null;
}

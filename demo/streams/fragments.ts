import { readFileSync } from 'node:fs';
import { join } from 'node:path';
import { FOLDER } from '../folder.ts';

/** Length of every piece of picture and sound. */
export const PIECE_S = 3.84;
/** A day of light, after which the pictures begin again. */
export const PIECES = 8;

/** Ticks of one piece: 12800 a second in the pictures' clock, 48000 in the sound's. */
const PICTURE_TICKS = 49_152;
const SOUND_TICKS = 184_320;

export type Track = 'v360' | 'v720' | 'v1080' | 'a-en' | 'a-fr' | 'a-ad';

const isPicture = (track: Track) => track.startsWith('v');

const files = new Map<string, Buffer>();

/** Only names that this module makes up reach the disk. */
function file(name: string): Buffer {
  let bytes = files.get(name);
  if (!bytes) {
    bytes = readFileSync(join(FOLDER, 'media', 'files', name));
    files.set(name, bytes);
  }
  return bytes;
}

const pieceFile = (track: Track, light: number) =>
  file(isPicture(track) ? `${track}-${light % PIECES}.m4s` : `${track}.m4s`);

export const beginning = (track: Track) => file(`${track}-init.mp4`);
/** Half a minute as one file. */
export const wholeFile = () => file('day.mp4');
export const thumbSheet = () => file('sheet.jpg');

/**
 * The piece that plays at a place of a stream. One small file serves every place: only its running number and its start
 * time are written anew.
 */
export function piece(track: Track, place: number, light: number): Buffer {
  const bytes = Buffer.from(pieceFile(track, place + light));
  // After a box's name come its version and flags, then the value.
  bytes.writeUInt32BE(place + 1, bytes.indexOf('mfhd') + 8);
  bytes.writeBigUInt64BE(BigInt(place * (isPicture(track) ? PICTURE_TICKS : SOUND_TICKS)), bytes.indexOf('tfdt') + 8);
  return bytes;
}

/** Bytes of a piece up to the end of its first picture, which stands alone. */
export function firstPictureLength(track: Track, place: number, light: number): number {
  const bytes = pieceFile(track, place + light);
  const run = bytes.indexOf('trun') + 4;
  const flags = bytes.readUInt32BE(run) & 0xffffff;
  // Optional members stand before the list of pictures, and a duration before each size.
  const entry = run + 8 + (flags & 0x1 ? 4 : 0) + (flags & 0x4 ? 4 : 0) + (flags & 0x100 ? 4 : 0);
  return bytes.indexOf('mdat') + 4 + bytes.readUInt32BE(entry);
}

/** Bits a second: the most and the average over a day. */
export function rates(track: Track): { peak: number; average: number } {
  const sizes = Array.from({ length: PIECES }, (_, light) => pieceFile(track, light).length * 8);
  const sum = sizes.reduce((total, size) => total + size, 0);
  return { peak: Math.ceil(Math.max(...sizes) / PIECE_S), average: Math.ceil(sum / PIECES / PIECE_S) };
}

export function codec(track: Track): string {
  if (!isPicture(track)) return 'mp4a.40.2';
  const bytes = beginning(track);
  const at = bytes.indexOf('avcC') + 5;
  return `avc1.${bytes.toString('hex', at, at + 3)}`;
}

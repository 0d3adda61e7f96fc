// What ffmpeg writes is a row of boxes: some that begin a file, then two for each fragment of picture or sound.
import { execFile } from 'node:child_process';
import { readFileSync, writeFileSync } from 'node:fs';
import { promisify } from 'node:util';

const run = promisify(execFile);
export const ffmpeg = (...options) => run('ffmpeg', ['-v', 'error', '-y', ...options]);

/** How ffmpeg is told to write in this way. */
export const FRAGMENTED = ['-movflags', '+frag_keyframe+empty_moov+default_base_moof', '-f', 'mp4'];

function boxes(data) {
  const found = [];
  for (let at = 0; at < data.length; at += data.readUInt32BE(at)) {
    found.push({ type: data.toString('latin1', at + 4, at + 8), bytes: data.subarray(at, at + data.readUInt32BE(at)) });
  }
  return found;
}

const only = (all, ...types) => all.filter(({ type }) => types.includes(type)).map(({ bytes }) => bytes);

/** The fragments that lie one behind the other in some bytes. */
export function fragmentsIn(data) {
  const all = only(boxes(data), 'moof', 'mdat');
  return Array.from({ length: all.length / 2 }, (_, at) => Buffer.concat(all.slice(at * 2, at * 2 + 2)));
}

/** A file's beginning and its fragments, without indexes. */
export function partsOf(path) {
  const data = readFileSync(path);
  return { init: Buffer.concat(only(boxes(data), 'ftyp', 'moov')), fragments: fragmentsIn(data) };
}

/** Fragments of one track as the list that ffmpeg joins; `name` begins the names of the files that it takes. */
export function joined(name, init, fragments) {
  const lines = fragments.map((fragment, place) => {
    const path = `${name}-part-${place}.mp4`;
    const bytes = Buffer.from(fragment);
    // Each begins at its own start; the list puts them one behind the other.
    bytes.writeBigUInt64BE(0n, bytes.indexOf('tfdt') + 8);
    writeFileSync(path, Buffer.concat([init, bytes]));
    return `file '${path}'`;
  });
  writeFileSync(`${name}.txt`, lines.join('\n'));
  return ['-f', 'concat', '-safe', '0', '-i', `${name}.txt`];
}

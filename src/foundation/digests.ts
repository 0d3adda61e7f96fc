// SHA-256 and its keyed form, written out because the platform's own digests answer late. Results are stored and
// compared by later releases: they must never change.

const BLOCK_BYTES = 64;

/** The first 32 bits of the fractional parts of the roots of the first primes. */
function primeRoots(count: number, root: number): number[] {
  const words: number[] = [];
  for (let candidate = 2; words.length < count; candidate += 1) {
    let prime = true;
    for (let factor = 2; factor * factor <= candidate; factor += 1) if (candidate % factor === 0) prime = false;
    if (prime) {
      const value = candidate ** (1 / root);
      words.push(Math.floor((value - Math.floor(value)) * 2 ** 32) | 0);
    }
  }
  return words;
}

const START = primeRoots(8, 2);
const ROUNDS = primeRoots(64, 3);

const turn = (word: number, by: number) => (word >>> by) | (word << (32 - by));

/** The text as UTF-8. */
export function utf8Bytes(text: string): number[] {
  const bytes: number[] = [];
  for (const character of text) {
    // A lone surrogate has no UTF-8 form and counts as the replacement character.
    const code = character.codePointAt(0) ?? 0;
    const point = code >= 0xd800 && code <= 0xdfff ? 0xfffd : code;
    if (point < 0x80) bytes.push(point);
    else if (point < 0x800) bytes.push(0xc0 | (point >> 6), 0x80 | (point & 63));
    else if (point < 0x10000) bytes.push(0xe0 | (point >> 12), 0x80 | ((point >> 6) & 63), 0x80 | (point & 63));
    else {
      bytes.push(0xf0 | (point >> 18), 0x80 | ((point >> 12) & 63), 0x80 | ((point >> 6) & 63), 0x80 | (point & 63));
    }
  }
  return bytes;
}

function digest(bytes: readonly number[]): number[] {
  const message = [...bytes, 0x80];
  while (message.length % BLOCK_BYTES !== BLOCK_BYTES - 8) message.push(0);
  const bits = bytes.length * 8;
  for (let shift = 56; shift >= 0; shift -= 8) message.push(Math.floor(bits / 2 ** shift) & 255);

  const state = [...START];
  const words = new Array<number>(64).fill(0);
  const at = (list: readonly number[], place: number) => list[place] as number;
  for (let block = 0; block < message.length; block += BLOCK_BYTES) {
    for (let place = 0; place < 64; place += 1) {
      if (place < 16) {
        const byte = (offset: number) => at(message, block + place * 4 + offset);
        words[place] = (byte(0) << 24) | (byte(1) << 16) | (byte(2) << 8) | byte(3);
        continue;
      }
      const early = at(words, place - 15);
      const late = at(words, place - 2);
      const sigma0 = turn(early, 7) ^ turn(early, 18) ^ (early >>> 3);
      const sigma1 = turn(late, 17) ^ turn(late, 19) ^ (late >>> 10);
      words[place] = (at(words, place - 16) + sigma0 + at(words, place - 7) + sigma1) | 0;
    }
    let [a, b, c, d, e, f, g, h] = state as [number, number, number, number, number, number, number, number];
    for (let place = 0; place < 64; place += 1) {
      const sum1 = turn(e, 6) ^ turn(e, 11) ^ turn(e, 25);
      const first = (h + sum1 + ((e & f) ^ (~e & g)) + at(ROUNDS, place) + at(words, place)) | 0;
      const sum0 = turn(a, 2) ^ turn(a, 13) ^ turn(a, 22);
      const second = (sum0 + ((a & b) ^ (a & c) ^ (b & c))) | 0;
      [h, g, f, e, d, c, b, a] = [g, f, e, (d + first) | 0, c, b, a, (first + second) | 0];
    }
    for (const [place, word] of [a, b, c, d, e, f, g, h].entries()) state[place] = (at(state, place) + word) | 0;
  }
  return state.flatMap((word) => [word >>> 24, (word >>> 16) & 255, (word >>> 8) & 255, word & 255]);
}

function hex(bytes: readonly number[]): string {
  return bytes.map((byte) => byte.toString(16).padStart(2, '0')).join('');
}

/** 64 lower-case digits. */
export function hashHex(text: string): string {
  return hex(digest(utf8Bytes(text)));
}

/** The keyed signature of a text. */
export function sealHex(text: string, key: string): string {
  let secret = utf8Bytes(key);
  if (secret.length > BLOCK_BYTES) secret = digest(secret);
  const padded = [...secret, ...new Array<number>(BLOCK_BYTES - secret.length).fill(0)];
  const inner = digest([...padded.map((byte) => byte ^ 0x36), ...utf8Bytes(text)]);
  return hex(digest([...padded.map((byte) => byte ^ 0x5c), ...inner]));
}

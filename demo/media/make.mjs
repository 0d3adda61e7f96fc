// Makes every file of this folder's `files`. Needs ffmpeg; the service itself does not.
//
//   node demo/media/make.mjs
//
// The film is the view from a train: hills pass at several speeds while the day turns from dawn to night and back.
// A day is eight pieces long and ends where it began, so the pieces in turn make a film of any length. A piece lasts
// 3.84 s: exactly 96 pictures at 25 a second and 180 sound frames at 48 kHz.
import { spawn, spawnSync } from 'node:child_process';
import { once } from 'node:events';
import { mkdirSync, mkdtempSync, readFileSync, rmSync, writeFileSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { fileURLToPath } from 'node:url';

const PIECES = 8;
const RATE = 25;
const FRAMES = 96;
const SECONDS = FRAMES / RATE;
const [WIDTH, HEIGHT] = [1920, 1080];
const VARIANTS = [
  { name: 'v360', height: 360, crf: 28, level: '3.0' },
  { name: 'v720', height: 720, crf: 29, level: '3.1' },
  { name: 'v1080', height: 1080, crf: 30, level: '4.0' },
];
/** Chords whose tones all fit a whole number of times into one piece. */
const SOUNDS = {
  'a-en': [110, 164.8, 220, 277.1],
  'a-fr': [98, 146.9, 196, 246.9],
  'a-ad': [130.7, 196, 261.7, 329.7],
};

// One light for each piece: sky above, sky at the horizon, haze on the far hills, the nearest ground, sun or moon.
const LIGHTS = [
  ['#2b2d5b', '#f08a6c', '#a8627f', '#241a3a', '#ffd9a0'],
  ['#4f7fc0', '#f7d9a8', '#8fa3c0', '#23402f', '#fff3cf'],
  ['#3d8fe0', '#cfeaf7', '#8fc0d8', '#1f5a3c', '#ffffff'],
  ['#2f86d8', '#bfe3f2', '#86b9cf', '#236338', '#ffffff'],
  ['#5577c4', '#fbd08e', '#b99aa0', '#3c4a2c', '#fff0b8'],
  ['#5a3f86', '#ff8f5c', '#b4586a', '#2a1d33', '#ffcf87'],
  ['#1b1d4a', '#7a4f8f', '#4a3a72', '#120f26', '#f4e6ff'],
  ['#070b24', '#1c2b5c', '#18234c', '#05060f', '#e6ecff'],
].map((colours) => colours.map((hex) => [1, 3, 5].map((at) => Number.parseInt(hex.slice(at, at + 2), 16))));

const mix = (a, b, share) => a.map((value, channel) => value + (b[channel] - value) * share);

// A layer's ridge is a sum of waves that fit into its width a whole number of times, and it passes by a whole number of
// times a day.
const LAYERS = [
  {
    base: 0.56,
    height: 0.1,
    width: 2600,
    turns: 1,
    depth: 0.85,
    waves: [
      [1, 1, 0.3],
      [3, 0.5, 1.1],
      [7, 0.16, 2.2],
    ],
  },
  {
    base: 0.64,
    height: 0.1,
    width: 2200,
    turns: 2,
    depth: 0.62,
    waves: [
      [1, 0.9, 2.1],
      [2, 0.6, 0.4],
      [9, 0.12, 0.9],
    ],
  },
  {
    base: 0.74,
    height: 0.09,
    width: 2000,
    turns: 4,
    depth: 0.38,
    waves: [
      [2, 0.9, 1.2],
      [3, 0.5, 2.9],
      [11, 0.1, 0.2],
    ],
  },
  {
    base: 0.86,
    height: 0.07,
    width: 3840,
    turns: 5,
    depth: 0,
    waves: [
      [2, 0.8, 0.5],
      [5, 0.5, 1.7],
      [37, 0.08, 0.6],
    ],
  },
];

function ridge({ base, height, width, waves }, x) {
  let sum = 0;
  for (const [times, size, shift] of waves) sum += size * Math.sin((2 * Math.PI * times * x) / width + shift);
  return (base - (height * sum) / 2) * HEIGHT;
}

const DISC = 64;
const GLOW = 620;
/** How much of the sun's light lies at a distance from its middle. */
const glow = Float64Array.from({ length: GLOW + 2 }, (_, away) =>
  away < DISC ? 1 : 0.32 * Math.exp(-(away - DISC) / 130) * Math.min(1, (GLOW - away) / 100),
);

function drawFrame(picture, piece, frame) {
  const share = frame / FRAMES;
  const [from, to] = [LIGHTS[piece], LIGHTS[(piece + 1) % PIECES]];
  const [top, horizon, haze, ground, disc] = from.map((colour, place) => mix(colour, to[place], share));
  const day = (piece + share) / PIECES;
  // The sun crosses by day and the moon by night; the two swap below the horizon.
  const arc = (day * 2 + 0.12) % 1;
  const [discX, discY] = [WIDTH * (0.12 + 0.76 * arc), HEIGHT * (0.62 - 0.48 * Math.sin(Math.PI * arc))];
  const colours = LAYERS.map(({ depth }) => mix(ground, haze, depth));
  const ridges = LAYERS.map((layer) =>
    Float64Array.from({ length: WIDTH }, (_, x) => ridge(layer, x + layer.width * layer.turns * day)),
  );
  for (let y = 0; y < HEIGHT; y++) {
    const height = Math.min(1, y / (HEIGHT * 0.62)) ** 2;
    const sky = mix(top, horizon, height);
    for (let x = 0; x < WIDTH; x++) {
      let [r, g, b] = sky;
      // The nearest ridge that covers this point fully hides everything behind it.
      let place = LAYERS.length - 1;
      while (place >= 0 && y - ridges[place][x] < 1) place--;
      if (place >= 0) [r, g, b] = colours[place];
      else if (Math.abs(x - discX) < GLOW && Math.abs(y - discY) < GLOW) {
        const away = Math.min(GLOW, Math.hypot(x - discX, y - discY));
        const whole = Math.floor(away);
        const light = glow[whole] + (glow[whole + 1] - glow[whole]) * (away - whole);
        r += (disc[0] - r) * light;
        g += (disc[1] - g) * light;
        b += (disc[2] - b) * light;
      }
      for (place++; place < LAYERS.length; place++) {
        const cover = y - ridges[place][x];
        if (cover <= 0) continue;
        const colour = colours[place];
        r += (colour[0] - r) * cover;
        g += (colour[1] - g) * cover;
        b += (colour[2] - b) * cover;
      }
      const at = (y * WIDTH + x) * 3;
      picture[at] = r;
      picture[at + 1] = g;
      picture[at + 2] = b;
    }
  }
}

function* boxes(data) {
  for (let at = 0; at < data.length; at += data.readUInt32BE(at)) {
    yield { type: data.toString('latin1', at + 4, at + 8), bytes: data.subarray(at, at + data.readUInt32BE(at)) };
  }
}

/** Parts a fragmented file into its beginning and the wanted fragment, without indexes. */
function part(path, wanted) {
  const all = [...boxes(readFileSync(path))];
  const first = all.findIndex(({ type }) => type === 'moof');
  const fragments = all.slice(first).filter(({ type }) => type === 'moof' || type === 'mdat');
  return {
    init: Buffer.concat(
      all
        .slice(0, first)
        .filter(({ type }) => type === 'ftyp' || type === 'moov')
        .map(({ bytes }) => bytes),
    ),
    fragment: Buffer.concat(fragments.slice(wanted * 2, wanted * 2 + 2).map(({ bytes }) => bytes)),
  };
}

function ffmpeg(...options) {
  const { status, stderr } = spawnSync('ffmpeg', ['-v', 'error', '-y', ...options], { encoding: 'utf8' });
  if (status !== 0) throw new Error(stderr);
}

const out = fileURLToPath(new URL('./files/', import.meta.url));
const work = mkdtempSync(join(tmpdir(), 'media-'));
mkdirSync(out, { recursive: true });

for (let piece = 0; piece < PIECES; piece++) {
  const raw = ['-f', 'rawvideo', '-pix_fmt', 'rgb24', '-s', `${WIDTH}x${HEIGHT}`, '-r', String(RATE), '-i', '-'];
  const outputs = VARIANTS.flatMap(({ name, height, crf, level }) => [
    ...[
      '-map',
      '0:v',
      '-vf',
      `scale=-2:${height}:flags=area`,
      '-pix_fmt',
      'yuv420p',
      '-c:v',
      'libx264',
      '-preset',
      'slow',
    ],
    ...[
      '-profile:v',
      'main',
      '-level:v',
      level,
      '-refs',
      '2',
      '-crf',
      String(crf),
      '-bf',
      '0',
      '-g',
      String(FRAMES),
      '-sc_threshold',
      '0',
      '-threads',
      '4',
    ],
    ...['-movflags', '+frag_keyframe+empty_moov+default_base_moof', '-f', 'mp4', join(work, `${name}-${piece}.mp4`)],
  ]);
  const encoder = spawn('ffmpeg', ['-v', 'error', '-y', ...raw, ...outputs], { stdio: ['pipe', 'inherit', 'inherit'] });
  const done = once(encoder, 'close');
  for (let frame = 0; frame < FRAMES; frame++) {
    const picture = Buffer.alloc(WIDTH * HEIGHT * 3);
    drawFrame(picture, piece, frame);
    if (frame === FRAMES / 2) writeFileSync(join(work, `still-${piece}.rgb`), picture);
    if (!encoder.stdin.write(picture)) await once(encoder.stdin, 'drain');
  }
  encoder.stdin.end();
  if ((await done)[0] !== 0) throw new Error('ffmpeg failed');
  for (const { name } of VARIANTS) {
    const { init, fragment } = part(join(work, `${name}-${piece}.mp4`), 0);
    if (piece === 0) writeFileSync(join(out, `${name}-init.mp4`), init);
    writeFileSync(join(out, `${name}-${piece}.m4s`), fragment);
  }
  console.log(`Piece ${piece + 1} of ${PIECES}`);
}

for (const [name, tones] of Object.entries(SOUNDS)) {
  const sum = tones
    .map((tone, place) => {
      const fitted = Math.round(tone * SECONDS) / SECONDS;
      const swell = `(0.6+0.4*sin(2*PI*t*${(place + 1) / SECONDS}))`;
      return `${0.16 / (place + 1)}*${swell}*sin(2*PI*${fitted}*t)`;
    })
    .join('+');
  const file = join(work, `${name}.mp4`);
  ffmpeg(
    ...['-f', 'lavfi', '-i', `aevalsrc=${sum.replaceAll(',', '\\,')}:s=48000:d=${SECONDS * 4}`],
    ...['-c:a', 'aac', '-b:a', '64k', '-ac', '2', '-frag_duration', String(SECONDS * 1e6)],
    ...['-movflags', '+empty_moov+default_base_moof', '-f', 'mp4', file],
  );
  // A middle fragment: its sound frames overlap with the same sound on both sides.
  const { init, fragment } = part(file, 2);
  writeFileSync(join(out, `${name}-init.mp4`), init);
  writeFileSync(join(out, `${name}.m4s`), fragment);
}

const stills = Array.from({ length: PIECES }, (_, piece) => readFileSync(join(work, `still-${piece}.rgb`)));
writeFileSync(join(work, 'stills.rgb'), Buffer.concat(stills));
ffmpeg(
  ...['-f', 'rawvideo', '-pix_fmt', 'rgb24', '-s', `${WIDTH}x${HEIGHT}`, '-i', join(work, 'stills.rgb')],
  ...['-vf', 'scale=320:180:flags=area,tile=4x2', '-frames:v', '1', '-q:v', '4', join(out, 'sheet.jpg')],
);
/** A day of one track, as the list that ffmpeg joins. */
function dayOf(track, pieceOf) {
  const list = join(work, `${track}.txt`);
  const lines = Array.from({ length: PIECES }, (_, piece) => {
    const path = join(work, `${track}-day-${piece}.mp4`);
    const bytes = readFileSync(join(out, pieceOf(piece)));
    // Each begins at its own start; the list puts them one behind the other.
    bytes.writeBigUInt64BE(0n, bytes.indexOf('tfdt') + 8);
    writeFileSync(path, Buffer.concat([readFileSync(join(out, `${track}-init.mp4`)), bytes]));
    return `file '${path}'`;
  });
  writeFileSync(list, lines.join('\n'));
  return ['-f', 'concat', '-safe', '0', '-i', list];
}

// The same day as one plain file, for a film that comes without a playlist.
ffmpeg(
  ...dayOf('v360', (piece) => `v360-${piece}.m4s`),
  ...dayOf('a-en', () => 'a-en.m4s'),
  ...['-c', 'copy', '-movflags', '+faststart', join(out, 'day.mp4')],
);
rmSync(work, { recursive: true });

import { circle, colour, mix } from '../shapes.mjs';

// One light for each eighth of a day: sky above, sky at the horizon, haze on what is far, the nearest ground, sun or
// moon.
const LIGHTS = [
  ['#2b2d5b', '#f08a6c', '#a8627f', '#241a3a', '#ffd9a0'],
  ['#4f7fc0', '#f7d9a8', '#8fa3c0', '#23402f', '#fff3cf'],
  ['#3d8fe0', '#cfeaf7', '#8fc0d8', '#1f5a3c', '#ffffff'],
  ['#2f86d8', '#bfe3f2', '#86b9cf', '#236338', '#ffffff'],
  ['#5577c4', '#fbd08e', '#b99aa0', '#3c4a2c', '#fff0b8'],
  ['#5a3f86', '#ff8f5c', '#b4586a', '#2a1d33', '#ffcf87'],
  ['#1b1d4a', '#7a4f8f', '#4a3a72', '#120f26', '#f4e6ff'],
  ['#070b24', '#1c2b5c', '#18234c', '#05060f', '#e6ecff'],
].map((colours) => colours.map(colour));

/** The five colours at a time of the day, from 0 up to 1. */
export function lightAt(day) {
  // A day has 768 pictures. Their number tells the share exactly: what rounding takes from it may show as another
  // shade.
  const picture = Math.round(day * 768);
  const place = Math.floor(picture / 96);
  const [from, to] = [LIGHTS[place], LIGHTS[(place + 1) % LIGHTS.length]];
  return from.map((one, at) => mix(one, to[at], (picture % 96) / 96));
}

/** Where the sun, then the moon, stands in the eight shots of a day: shares of the picture's breadth and of the sky. */
const DISCS = [
  [0.24, 0.08],
  [0.36, 0.5],
  [0.6, 0.8],
  [0.42, 0.86],
  [0.64, 0.46],
  [0.74, 0.1],
  [0.3, 0.55],
  [0.46, 0.78],
];

/**
 * A day told in eight shots, each from elsewhere and in one light: `views` say what is seen of the whole drawing, as
 * its left and upper edge, how many times larger, and whether mirrored.
 */
export function shotAt(day, horizon, views) {
  const shot = Math.floor(day * LIGHTS.length);
  const [across, up] = DISCS[shot];
  const [left, top, zoom, isMirrored] = views[shot];
  const mirror = isMirrored ? 'translate(1920 0) scale(-1 1) ' : '';
  return {
    light: lightAt((shot + 0.35) / LIGHTS.length),
    sun: [1920 * across, horizon - (horizon - 90) * up],
    frame: (content) => `<g transform="${mirror}scale(${zoom}) translate(${-left} ${-top})">${content}</g>`,
  };
}

/** The sun or moon with rings of light. */
export const shining = (x, y, fill) =>
  [330, 210, 130].map((r) => circle(x, y, r, fill, 'opacity=".1"')).join('') + circle(x, y, 68, fill);

// What all cameras of a house share: their colours by day and by night, and how little things move now and then.
import { box, circle, rise, shaded } from '../shapes.mjs';

const TURN = 2 * Math.PI;
/** Back and forth, a whole number of times a round. */
export const sway = (at, times, shift = 0) => Math.sin(TURN * (times * at + shift));
/** Whether the round is between two moments, as while a light is on. */
export const during = (at, from, to) => at >= from && at < to;

/**
 * Somebody goes somewhere once a round, and comes back. `way` is the share of the way that is done, and `ahead` where
 * it leads now: 1 there, -1 back, 0 while they stay.
 */
export const errand = (at, [leave, arrive, turn, back]) => ({
  way: rise(leave, arrive, at) - rise(turn, back, at),
  ahead: Number(during(at, leave, arrive)) - Number(during(at, turn, back)),
});

export const DAY = {
  sky: ['#5fa8dc', '#d3ecf0'],
  far: '#8fb9a6',
  leaf: ['#3f8f63', '#56a873', '#2f7654'],
  grass: ['#6bb074', '#4f9664'],
  wood: ['#c99a6b', '#b08253', '#8d6440'],
  stone: ['#d8d3c6', '#bdb7aa'],
  wall: ['#f1e3cd', '#d9c5a8'],
  roof: '#b4574a',
  glass: '#a9d3e6',
  dark: '#2b2d42',
  cat: '#e08a45',
  shade: 0.2,
};
/** A camera without colours in the dark sees by its own light. */
export const NIGHT = {
  sky: ['#0d1430', '#27345f'],
  far: '#1d2a4c',
  leaf: ['#1d3a4c', '#27495a', '#152c3f'],
  grass: ['#28495a', '#1c3749'],
  wood: ['#4c5470', '#3e4662', '#2c3350'],
  stone: ['#66708c', '#4d5674'],
  wall: ['#59617f', '#474f6d'],
  roof: '#33305a',
  glass: '#ffd98a',
  dark: '#0c1024',
  cat: '#8e93ae',
  shade: 0.35,
};

export const lamp = (x, y, r, at, strength = 1) => {
  const light = strength * (0.95 + 0.05 * sway(at, 23));
  return (
    [2.6, 1.7, 1]
      .map((share) => circle(x, y, r * share, '#ffd98a', `opacity="${(0.11 * light).toFixed(3)}"`))
      .join('') + circle(x, y, r * 0.14, '#fff3cf')
  );
};

/** What lies over every picture of a camera: its lens is darker towards the edges. */
const LENS =
  '<radialGradient id="lens" r=".75"><stop offset=".62" stop-color="#05070f" stop-opacity="0"/><stop offset="1" stop-color="#05070f" stop-opacity=".5"/></radialGradient>';
export const seen = (colours, content) =>
  `<defs>${shaded('air', ...colours.sky)}${shaded('lawn', ...colours.grass)}${LENS}</defs>${content}${box(0, 0, 1920, 1080, 'url(#lens)')}`;

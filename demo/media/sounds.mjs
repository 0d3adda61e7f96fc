// The sounds: each fits into one piece a whole number of times, so that it goes on without a seam. They are ffmpeg's
// expressions of the time `t`, one for each ear, and the filters behind them.
import { chance } from './worlds/shapes.mjs';

/** A wave that fits `times` into a piece, from -1 to 1. */
const wave = (seconds, times, shift = 0) => `sin(2*PI*(t*${times / seconds}+${shift.toFixed(2)}))`;
/** The nearest pitch that fits too. */
const fitted = (pitch, seconds) => Math.round(pitch * seconds) / seconds;

/** Tones that swell in turn. */
function chord(tones, seconds) {
  const sum = tones.map((tone, place) => {
    const swell = `(0.6+0.4*sin(2*PI*t*${(place + 1) / seconds}))`;
    return `${0.16 / (place + 1)}*${swell}*sin(2*PI*${fitted(tone, seconds)}*t)`;
  });
  return { ears: [sum.join('+')], filters: [] };
}

/** Voices that slide and swell in a murmur of very many, as wide as a stand. */
function crowd(seconds) {
  const voice = (seed) => {
    const pitch = fitted(150 + 260 * chance(seed), seconds).toFixed(4);
    const slide = `${(1 + 2 * chance(seed + 0.3)).toFixed(2)}*${wave(seconds, 1 + (seed % 3), chance(seed + 0.5))}`;
    const swell = `(1+${wave(seconds, 2 + (seed % 7), chance(seed + 0.7))})`;
    return `0.012*${swell}*exp(5*cos(2*PI*(t*${pitch}+${slide}))-5)`;
  };
  const ears = [0, 1].map((ear) => {
    const voices = Array.from({ length: 18 }, (_, place) => voice(place + ear * 40));
    return [...voices, `0.25*(random(${ear})-0.5)*(0.85+0.15*${wave(seconds, 1, ear * 0.3)})`].join('+');
  });
  // A throat's "ah", heard from afar.
  return { ears, filters: ['highpass=200', 'equalizer=700:t=o:w=1.4:g=12', 'lowpass=1500:p=1', 'lowpass=3200'] };
}

export const SOUNDS = {
  'a-en': (seconds) => chord([110, 164.8, 220, 277.1], seconds),
  'a-fr': (seconds) => chord([98, 146.9, 196, 246.9], seconds),
  'a-ad': (seconds) => chord([130.7, 196, 261.7, 329.7], seconds),
  'a-crowd': crowd,
};

// A sailing boat off a coast; the picture keeps up with it.
import { box, chance, circle, line, mix, oval, rgb, rise, shaded, shape } from '../shapes.mjs';
import { shining, shotAt } from './lights.mjs';

const TURN = 2 * Math.PI;
const HORIZON = 610;
const DEEP = [10, 26, 58];

/**
 * An edge from side to side that passes by `turns` times a day. Its waves fit into a day's way: three points a picture.
 */
function edge(day, { y, turns, waves }) {
  const way = 2304;
  const passed = Math.round(day * 768) * 3 * turns;
  return Array.from({ length: 98 }, (_, step) => {
    const x = step * 20 - (passed % 20);
    const along = (x + passed) / way;
    const lift = waves.reduce((sum, [times, size, shift]) => sum + size * Math.sin(TURN * times * along + shift), 0);
    return [x, y - lift];
  });
}

const filled = (points, fill) => shape([[0, 1080], ...points, [1940, 1080]], fill);

const COASTS = [
  {
    y: 566,
    turns: 0,
    waves: [
      [1, 34, 0.4],
      [2, 22, 2],
      [5, 7, 1],
    ],
  },
  {
    y: 596,
    turns: 0,
    waves: [
      [1, 26, 3.4],
      [3, 15, 0.2],
      [7, 4, 1],
    ],
  },
];

/** From the far ones to those before the boat. */
const WAVES = Array.from({ length: 7 }, (_, row) => {
  const near = (row + 1) / 7;
  return {
    y: HORIZON + 12 + 440 * near ** 1.7,
    turns: 1 + Math.round(near * 1.4),
    waves: [
      [Math.round(11 - 6 * near), 3 + 11 * near, row * 1.9],
      [Math.round(19 - 9 * near), 1.5 + 4 * near, row * 0.7],
    ],
  };
});

function clouds(fill) {
  return Array.from({ length: 7 }, (_, cloud) => {
    const x = 40 + cloud * 300;
    const [y, size] = [110 + 300 * chance(cloud + 20), 0.6 + 0.7 * chance(cloud + 40)];
    const puff = (dx, dy, rx, ry) => oval(x + dx * size, y + dy * size, rx * size, ry * size, fill);
    return puff(0, 0, 130, 17) + puff(-30, -14, 62, 20) + puff(34, -20, 50, 24);
  }).join('');
}

function boat(day, light) {
  const [, , , , disc] = light;
  const sway = 4.5 * Math.sin(TURN * 8 * day) + 1.5 * Math.sin(TURN * 13 * day);
  const bob = 9 * Math.sin(TURN * 8 * day + 1.2);
  const hull = mix(light[3], [32, 20, 46], 0.5);
  const cloth = mix(disc, light[1], 0.12);
  const dark = mix(cloth, light[2], 0.45);
  const lamp = 1 - rise(60, 130, light[1][1]);
  return (
    `<g transform="translate(1120 ${(818 + bob).toFixed(1)}) rotate(${sway.toFixed(2)})">` +
    line([8, -20, 8, -470], rgb(hull), 9) +
    `<path d="M18 -462Q190 -260 176 -62L18 -52Z" fill="${rgb(cloth)}"/>` +
    `<path d="M-4 -430Q-60 -190 -206 -58L-4 -50Z" fill="${rgb(dark)}"/>` +
    `<path d="M18 -200Q104 -186 171 -161L176 -127Q104 -156 18 -170Z" fill="#ff6f55" opacity=".9"/>` +
    `<path d="M8 -470L74 -452L8 -436Z" fill="#ff6f55"/>` +
    `<path d="M-226 -34H216Q196 50 120 58H-128Q-196 46 -226 -34Z" fill="${rgb(hull)}"/>` +
    `<path d="M-222 -22H212L207 -4H-214Z" fill="${rgb(cloth)}" opacity=".85"/>` +
    shape([96, -34, 150, -34, 150, -74, 110, -74], rgb(hull)) +
    circle(-196, -58, 60, '#ffd98a', `opacity="${(0.2 * lamp).toFixed(2)}"`) +
    circle(-196, -58, 9, '#fff0c4', `opacity="${lamp.toFixed(2)}"`) +
    '</g>'
  );
}

const VIEWS = [
  [0, 0, 1],
  [540, 290, 1.45],
  [0, 0, 1, true],
  [300, 120, 1.2],
  [700, 300, 1.7, true],
  [0, 0, 1],
  [420, 250, 1.35, true],
  [0, 0, 1],
];

export function drawSea(day) {
  const { light, sun, frame } = shotAt(day, HORIZON, VIEWS);
  const [top, horizon, haze, , disc] = light;
  const [sunX, sunY] = sun;
  const near = mix(mix(top, DEEP, 0.62), horizon, 0.06);
  const far = mix(haze, horizon, 0.35);
  const water = (share) => rgb(mix(far, near, share));
  const glints = Array.from({ length: 9 }, (_, row) => {
    const y = HORIZON + 12 + row * 9 + row * row * 2.4;
    const half = (46 + row * 9) * (0.62 + 0.38 * Math.sin(TURN * (11 * day + chance(row))));
    const x = sunX + 22 * Math.sin(TURN * (5 * day + chance(row + 30)));
    return box(x - half, y, half * 2, 5 + row * 0.9, rgb(disc), 'rx="5" opacity=".55"');
  });
  const waves = WAVES.map((wave, row) => filled(edge(day, wave), water(((row + 1) / 7) ** 0.8)));
  const gulls = [0, 1, 2].map((gull) => {
    const x = 520 + gull * 130 + 170 * Math.sin(TURN * (day + gull * 0.06));
    const y = 250 + gull * 46 + 40 * Math.sin(TURN * (2 * day + gull * 0.2));
    const wing = 15 * Math.sin(TURN * (38 * day + gull * 0.3));
    return line(
      [x - 30, y - wing, x - 12, y - 9, x, y, x + 12, y - 9, x + 30, y - wing],
      rgb(mix(top, [255, 255, 255], 0.75)),
      5,
    );
  });
  return (
    `<defs>${shaded('air', rgb(top), rgb(horizon))}</defs>` +
    frame(
      box(0, 0, 1920, HORIZON + 30, 'url(#air)') +
        shining(sunX, sunY, rgb(disc)) +
        `<g opacity=".42">${clouds(rgb(mix(horizon, [255, 255, 255], 0.35)))}</g>` +
        filled(edge(day, COASTS[0]), rgb(mix(haze, horizon, 0.3))) +
        filled(edge(day, COASTS[1]), rgb(mix(haze, top, 0.25))) +
        box(0, HORIZON, 1920, 470, water(0)) +
        waves.slice(0, 4).join('') +
        glints.join('') +
        gulls.join('') +
        boat(day, light) +
        waves.slice(4).join(''),
    )
  );
}

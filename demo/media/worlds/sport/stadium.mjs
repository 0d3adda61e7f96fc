// What the grounds of all sports have in common: a camera that looks down on them, stands full of people, and boards.
import { box, chance, circle, line, shaded, shape } from '../shapes.mjs';

/**
 * Gives where a point of the ground is in the picture, and how many pixels a metre has there. Lengths are metres: to
 * the side, away from the camera, and up. The camera looks at the middle of the picture, `ahead` along the ground.
 */
export function cameraOf({ x, y, z, ahead, zoom }) {
  const tilt = Math.atan2(z, ahead - y);
  return (across, along, height = 0) => {
    const [far, up] = [along - y, height - z];
    const metre = zoom / (far * Math.cos(tilt) - up * Math.sin(tilt));
    return [(across - x) * metre, 540 - (far * Math.sin(tilt) + up * Math.cos(tilt)) * metre, metre];
  };
}

/** The same for a camera that stands still, with its own place in the middle of the picture. */
export function stillCameraOf(place) {
  const project = cameraOf(place);
  return (...point) => {
    const [x, y, metre] = project(...point);
    return [960 + x, y, metre];
  };
}

const CROWD = ['#5d6fb3', '#8b5f9c', '#c56f74', '#3f7f9f', '#d9a469'];
const BOARDS = ['#ff8f5c', '#213a78', '#43c6b4', '#f2c14e', '#5a3f86', '#e84a7f'];

/** A stand with its heads in rows. `at` gives the picture's point for a place: how far along, back and up it lies. */
export function stand(at, from, to) {
  let drawn = shape([at(from, 0, 0), at(to, 0, 0), at(to, 36, 24), at(from, 36, 24)], '#1c1f48');
  const heads = CROWD.map(() => '');
  for (let row = 0; row < 9; row++) {
    const [back, up] = [2.5 + row * 2.1, 2.2 + row * 1.35];
    drawn += line([at(from, back, up - 0.8), at(to, back, up - 0.8)], '#262b5e', 5);
    for (let along = from + 1; along < to - 1; along += 1.3) {
      const seed = row * 131 + along;
      if (chance(seed) < 0.14) continue;
      const [x, y] = at(along + chance(seed + 0.5) * 0.5, back, up);
      if (x > -20 && x < 1940 && y > -20)
        heads[Math.floor(chance(seed + 0.7) * 5)] += `M${x.toFixed(1)} ${y.toFixed(1)}h0`;
    }
  }
  const dots = heads.map((path, place) => `<path d="${path}" stroke="${CROWD[place]}"/>`);
  return `${drawn}<g stroke-width="17" stroke-linecap="round">${dots.join('')}</g>`;
}

export function boards(at, from, to) {
  let drawn = '';
  for (let start = from, place = 0; start < to; start += 10.5, place++) {
    const end = Math.min(to, start + 10.5);
    const [x, y, metre] = at(start + 2.2, 0, 0.65);
    drawn +=
      shape([at(start, 0, 1.3), at(end, 0, 1.3), at(end, 0, 0), at(start, 0, 0)], BOARDS[place % BOARDS.length]) +
      circle(x, y, 0.36 * metre, '#fff', 'opacity=".85"') +
      line([at(start + 3.2, 0, 0.65), at(end - 1.6, 0, 0.65)], '#fff', 0.3 * metre, 'opacity=".85"');
  }
  return drawn;
}

/** Its front and its back along the ground, its sides across it, and how high it is at the front and at the back. */
export function goal(see, [front, back], [near, far], [high, low], post) {
  const net = [
    see(back, near),
    see(back, far),
    see(back, far, low),
    see(front, far, high),
    see(front, near, high),
    see(back, near, low),
  ];
  const wires = Array.from({ length: 9 }, (_, wire) => {
    const y = near + ((far - near) * wire) / 8;
    return line([see(front, y, high), see(back, y, low), see(back, y)], '#fff', 2, 'opacity=".4"');
  });
  return (
    shape(net, '#fff', 'opacity=".22"') +
    wires.join('') +
    line([see(front, near), see(front, near, high), see(front, far, high), see(front, far)], post, 8)
  );
}

/** Floodlights leave the upper rows in the dark: the shade ends `dark` points below the picture's top. */
export const floodlit = (content, dark) =>
  `<defs>${shaded('night', '#0b0f2b', '#0b0f2b00')}</defs>${box(0, 0, 1920, 1080, '#14173a')}${content}${box(0, 0, 1920, dark, 'url(#night)', 'opacity=".55"')}`;

// A city by the river, from a roof: lights go on in the evening, cars cross the bridge, a train passes.
import { box, chance, circle, line, mix, rgb, rise, shaded, shape } from '../shapes.mjs';
import { shining, shotAt } from './lights.mjs';

const TURN = 2 * Math.PI;
const BANK = 800;

/** Houses from side to side, with the windows that may be lit and how dark it has to be for each. */
function row(seed, ground, lowest, highest, widest) {
  const houses = [];
  for (let x = -30, count = seed; x < 1920; count++) {
    const width = widest * (0.55 + 0.45 * chance(count));
    const height = lowest + (highest - lowest) * chance(count + 0.3) ** 1.4;
    const windows = [];
    for (let y = ground - height + 26; y < ground - 16; y += 30) {
      for (let column = x + 14; column < x + width - 20; column += 25) {
        windows.push({ x: column, y, dark: chance(column * 1.7 + y) * 1.8 + 0.12 });
      }
    }
    houses.push({ x, width, top: ground - height, roof: Math.floor(chance(count + 0.6) * 4), windows });
    x += width + (chance(count + 0.8) < 0.25 ? 12 : 0);
  }
  return houses;
}

const ROWS = [row(3, BANK, 260, 560, 150), row(57, BANK, 130, 400, 190), row(91, BANK, 60, 210, 250)];

function roof({ x, width, top, roof: kind }, fill) {
  const middle = x + width / 2;
  if (kind === 0) return box(middle - 3, top - 74, 6, 76, fill);
  if (kind === 1) return box(x + width * 0.2, top - 22, width * 0.6, 24, fill);
  if (kind === 2)
    return `<path d="M${x.toFixed(1)} ${(top + 1).toFixed(1)}L${middle.toFixed(1)} ${(top - 40).toFixed(1)}L${(x + width).toFixed(1)} ${(top + 1).toFixed(1)}Z" fill="${fill}"/>`;
  return '';
}

function houses(one, fill, night, glass) {
  const lit = one.flatMap(({ windows }) => windows.filter(({ dark }) => dark < night));
  const path = lit.map(({ x, y }) => `M${x.toFixed(1)} ${y.toFixed(1)}h11v16h-11z`).join('');
  return (
    one.map((house) => box(house.x, house.top, house.width + 1, BANK - house.top, fill) + roof(house, fill)).join('') +
    `<path d="${path}" fill="${glass}" opacity=".9"/>`
  );
}

/** Where something is that crosses the picture `times` a day, from one side beyond the frame to the other. */
const crossing = (day, times, shift) => -500 + 2900 * ((day * times + shift) % 1);

function traffic(day, night) {
  const cars = Array.from({ length: 9 }, (_, car) => {
    const isBack = car % 2;
    const at = crossing(day, 2, car / 9 + chance(car) * 0.05);
    const paint = ['#ff6f55', '#f4e9d8', '#3f88c5', '#f2b134', '#7d86a8'][car % 5];
    return { x: isBack ? 1920 - at : at, y: isBack ? 858 : 866, ahead: isBack ? -1 : 1, paint };
  }).sort((one, other) => one.y - other.y);
  // All lights lie on the road, beneath all cars.
  const lights = cars.flatMap(({ x, y, ahead }) =>
    [70, 110, 150].map((far) =>
      shape(
        [x + 34 * ahead, y + 7, x + (34 + far) * ahead, y - far / 12, x + (34 + far) * ahead, y + 14 + far / 12],
        '#ffe9b0',
        `opacity="${(0.15 * night).toFixed(2)}"`,
      ),
    ),
  );
  const bodies = cars.map(
    ({ x, y, ahead, paint }) =>
      box(x - 34, y, 68, 17, paint, 'rx="7"') +
      box(x - 19, y - 12, 37, 15, '#1c2340', 'rx="6"') +
      circle(x - 32 * ahead, y + 7, 5, '#ff3d3d', `opacity="${night.toFixed(2)}"`),
  );
  return lights.join('') + bodies.join('');
}

function train(day, night) {
  const x = crossing(day, 1, 0.35) * 1.5 - 400;
  return Array.from({ length: 5 }, (_, wagon) => {
    const left = x - wagon * 178;
    if (left < -200 || left > 1940) return '';
    const panes = [14, 52, 90, 128].map((pane) => box(left + pane, 716, 28, 20, mixed(night), 'rx="3"'));
    return box(left, 704, 172, 50, '#e8ecf6', 'rx="9"') + box(left, 742, 172, 6, '#ff6f55') + panes.join('');
  }).join('');
}
const mixed = (night) => rgb(mix([70, 96, 140], [255, 222, 140], Math.min(1, night)));

const VIEWS = [
  [0, 0, 1],
  [700, 330, 1.6],
  [0, 0, 1, true],
  [120, 420, 1.65],
  [420, 60, 1.3],
  [0, 0, 1],
  [740, 400, 1.65, true],
  [0, 0, 1],
];

export function drawCity(day) {
  const { light, sun, frame } = shotAt(day, 640, VIEWS);
  const [top, horizon, haze, ground, disc] = light;
  const night = 1.05 - rise(70, 215, (top[1] + horizon[1]) / 2) * 1.05;
  const [sunX, sunY] = sun;
  const dark = mix(mix(ground, [22, 22, 52], 0.72), top, 0.12);
  const fills = [mix(haze, horizon, 0.25), mix(haze, dark, 0.52), dark];
  const glass = ['#ffd98f', '#ffcf70', '#ffe6a8'];
  const stars = Array.from({ length: 60 }, (_, star) =>
    circle(1920 * chance(star), 480 * chance(star + 0.4), 1.5 + 2 * chance(star + 0.7), '#fff'),
  );
  const ripples = Array.from({ length: 26 }, (_, ripple) => {
    const y = 930 + 150 * chance(ripple + 0.2);
    const x = 1920 * chance(ripple) + 26 * Math.sin(TURN * (4 * day + chance(ripple + 0.5)));
    const half = 26 + 50 * chance(ripple + 0.9);
    const shine = ripple % 3 ? glass[ripple % 2] : rgb(disc);
    return line([x - half, y, x + half, y], shine, 5, `opacity="${(0.12 + 0.4 * Math.min(1, night)).toFixed(2)}"`);
  });
  const lamps = Array.from({ length: 9 }, (_, lamp) => {
    const x = 60 + lamp * 225;
    return (
      line([x, 884, x, 806, x + 22, 800], '#11142c', 6) +
      circle(x + 26, 804, 34, '#ffdf9a', `opacity="${(0.22 * Math.min(1, night)).toFixed(2)}"`) +
      circle(x + 26, 804, 7, night > 0.4 ? '#fff3cf' : '#c9cede')
    );
  });
  const blink = Math.sin(TURN * 20 * day) > 0.2 ? 0.95 : 0.2;
  const masts = ROWS[0].filter(({ roof: kind }) => !kind);
  return (
    `<defs>${shaded('air', rgb(top), rgb(horizon))}${shaded('river', rgb(mix(haze, dark, 0.35)), rgb(dark))}</defs>` +
    frame(
      box(0, 0, 1920, BANK, 'url(#air)') +
        `<g opacity="${Math.max(0, night - 0.3).toFixed(2)}">${stars.join('')}</g>` +
        shining(sunX, sunY, rgb(disc)) +
        houses(ROWS[0], rgb(fills[0]), night * 0.7, glass[0]) +
        masts
          .map(({ x, width, top: y }) => circle(x + width / 2, y - 74, 6, '#ff5050', `opacity="${blink}"`))
          .join('') +
        houses(ROWS[1], rgb(fills[1]), night, glass[1]) +
        train(day, night) +
        box(0, 752, 1920, 13, rgb(mix(dark, haze, 0.2))) +
        houses(ROWS[2], rgb(fills[2]), night * 1.1, glass[2]) +
        box(0, BANK, 1920, 280, 'url(#river)') +
        ripples.join('') +
        box(0, 880, 1920, 22, '#11142c') +
        Array.from({ length: 5 }, (_, arch) => `<path d="M${arch * 420 - 60} 902h36v190h-36z" fill="#11142c"/>`).join(
          '',
        ) +
        box(0, 852, 1920, 32, rgb(mix([44, 48, 84], haze, 0.2))) +
        traffic(day, Math.min(1, night)) +
        lamps.join(''),
    )
  );
}

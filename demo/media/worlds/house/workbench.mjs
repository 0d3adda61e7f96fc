/*
 * Draws the workshop as one SVG string: a board with tools, a bench with a half-built birdhouse
 * and a lamp that swings on its cord. By day carpenter adds somebody who walks in from the right,
 * hammers at the birdhouse and goes out again. He is painted last, in front of the bench and the
 * lamplight. The hammer is drawn apart from the person, so both rely on the same scale and hand
 * position.
 */
import { person, trousers } from '../people.mjs';
import { box, circle, line, oval, shape } from '../shapes.mjs';
import { DAY, errand, NIGHT, seen, sway } from './camera.mjs';
import { pane, walls } from './indoors.mjs';

/** Somebody comes to nail the birdhouse together. */
function carpenter(at) {
  const { way, ahead } = errand(at, [0.08, 0.18, 0.78, 0.88]);
  if (!way) return '';
  // From 2050, beyond the right edge, to 1120 beside the birdhouse.
  const x = 2050 - 930 * way;
  const step = ahead ? 0.36 * Math.sin(x / 60) : 0.12;
  // Eight blows, then a look at the work.
  const blow = (at * 30.72 * 1.6) % 1;
  // The squared sine starts and ends each blow at 0 without a jerk: a quarter of the way through,
  // the hand is 0.17 m up, and halfway 0.34 m. In the last 0.4 of each sixth of the round it
  // rests.
  const up = (at * 6) % 1 < 0.6 ? 0.34 * Math.sin(Math.PI * blow) ** 2 : 0;
  // While he walks the hand stays undefined, and person lets that arm swing as usual.
  const hand = ahead ? undefined : [-0.36, 1.2 + up];
  // The same hand position in points. The values 0.36, 1.2, 310 and 1000 must agree with the hand
  // above and the call to person, or the hammer leaves the hand. At rest it is at about 1008, 628.
  const [left, top] = [x - 0.36 * 310, 1000 - (1.2 + up) * 310];
  const hammer =
    line([left, top, left - 62, top - 20 - 60 * up], '#8d6440', 11) +
    line([left - 62, top - 38 - 60 * up, left - 62, top + 4 - 60 * up], '#5d6a79', 22);
  const clothes = { cloth: '#e4574a', ...trousers('#27407c'), skin: '#d79a72', hair: '#2a1a16' };
  // x falls as way grows, so the direction is turned round. When ahead is 0 its negative is still
  // falsy, and -1 keeps him facing the birdhouse. The hammer comes first, so that the arm covers
  // the end of the handle.
  return (ahead ? '' : hammer) + person([x, 1000, 310], { ahead: -ahead || -1, step, hand, ...clothes });
}

export function drawWorkbench(at, isNight) {
  const colours = isNight ? NIGHT : DAY;
  const { wood, dark } = colours;
  const steel = isNight ? '#7a83a3' : '#98a6b5';
  const paint = (fill) => (isNight ? '#59617f' : fill);
  // Six rows of 14 holes, from 470 to 1380 across and from 190 to 500 down, all within the board.
  const holes = Array.from({ length: 84 }, (_, hole) =>
    circle(470 + (hole % 14) * 70, 190 + Math.floor(hole / 14) * 62, 4, dark, 'opacity=".25"'),
  );
  const tins = ['#e4574a', '#f2b134', '#3f88c5', '#56a873', '#f7f2e6'].map(
    (fill, tin) =>
      box(76 + tin * 62, 330, 52, 70, paint(fill), 'rx="6"') + box(76 + tin * 62, 330, 52, 12, steel, 'rx="5"'),
  );
  // Degrees, about the point 930, 0 where the cord meets the ceiling. The cone of light is in the
  // same group and so swings along; at night it is left out.
  const swing = 5 * sway(at, 10);
  return seen(
    colours,
    walls(isNight ? ['#293052', '#1f2744'] : ['#d9d3c7', '#c5beb0']) +
      box(0, 880, 1920, 200, isNight ? '#232b4a' : '#a9a69d') +
      pane(1530, 170, 290, 250, colours, at, isNight) +
      box(430, 150, 1000, 400, wood[0], 'rx="10"') +
      holes.join('') +
      // Saw, hammer, spanners and a square, each on its hook.
      `<path d="M500 220H700L690 290L500 262Z" fill="${steel}"/><path d="M690 208h76q20 46 -4 92h-70z" fill="${paint('#e4574a')}"/>` +
      box(826, 230, 22, 210, wood[2], 'rx="8"') +
      box(790, 206, 96, 44, steel, 'rx="8"') +
      [0, 1, 2, 3]
        .map(
          (tool) =>
            line([950 + tool * 56, 226, 950 + tool * 56, 330 + tool * 26], steel, 15) +
            circle(950 + tool * 56, 222, 19, steel) +
            circle(950 + tool * 56, 222, 8, wood[0]),
        )
        .join('') +
      line([1230, 220, 1230, 420, 1370, 420], steel, 24) +
      [0, 1, 2]
        .map(
          (driver) =>
            line([530 + driver * 60, 420, 530 + driver * 60, 500], steel, 8) +
            box(518 + driver * 60, 340, 24, 84, paint(['#f2b134', '#3f88c5', '#56a873'][driver]), 'rx="9"'),
        )
        .join('') +
      box(50, 400, 340, 18, wood[2]) +
      tins.join('') +
      // The bench with a vice, a radio and a half-built birdhouse.
      box(330, 676, 1220, 44, wood[0], 'rx="6"') +
      box(330, 712, 1220, 16, wood[2]) +
      box(370, 728, 60, 240, wood[1]) +
      box(1450, 728, 60, 240, wood[1]) +
      box(430, 850, 1020, 26, wood[1]) +
      box(520, 760, 300, 90, paint('#3f8f8a'), 'rx="8"') +
      box(900, 744, 210, 106, paint('#e4574a'), 'rx="8"') +
      box(424, 610, 120, 66, steel, 'rx="10"') +
      box(400, 584, 40, 70, steel, 'rx="8"') +
      box(560, 584, 40, 92, steel, 'rx="8"') +
      shape([850, 676, 850, 570, 920, 510, 990, 570, 990, 676], wood[1]) +
      shape([826, 580, 920, 494, 1014, 580, 1004, 596, 920, 522, 836, 596], paint('#a8584d')) +
      circle(920, 606, 24, dark) +
      box(1180, 582, 190, 94, paint('#f7f2e6'), 'rx="14"') +
      circle(1228, 630, 31, dark, 'opacity=".7"') +
      line([1340, 584, 1390, 510], steel, 6) +
      box(1284, 606, 64, 14, dark, 'rx="4"') +
      circle(1340, 648, 8, '#5ff2a0', `opacity="${sway(at, 16) > 0 ? 1 : 0.3}"`) +
      // A lamp on its cord.
      `<g transform="rotate(${swing.toFixed(2)} 930 0)">${line([930, 0, 930, 96], dark, 7)}${
        isNight ? '' : shape([856, 150, 1004, 150, 1290, 676, 570, 676], '#fff3cf', 'opacity=".24"')
      }${shape(
        [896, 92, 964, 92, 1016, 152, 844, 152],
        paint('#27605f'),
      )}${oval(930, 152, 62, 12, isNight ? '#8e93ae' : '#fff3cf')}</g>` +
      (isNight ? '' : carpenter(at)),
  );
}

/*
 * Draws the nursery as one SVG string: a sleeper in a cot under a turning mobile, with a window, a
 * shelf and a chest of drawers. Bars and toys are prepared as lists and joined into the picture
 * where their depth requires it. The breath value drives both the blanket and the curtains.
 */
import { box, circle, line, oval, shape } from '../shapes.mjs';
import { DAY, lamp, NIGHT, seen, sway } from './camera.mjs';
import { floor, pane, walls } from './indoors.mjs';

const TURN = 2 * Math.PI;

export function drawNursery(at, isNight) {
  const colours = isNight ? NIGHT : DAY;
  const { wood, dark } = colours;
  // Without a second colour, things fall back to one common grey at night.
  const soft = (fill, night = '#59617f') => (isNight ? night : fill);
  const bars = Array.from({ length: 12 }, (_, bar) =>
    box(628 + bar * 58, 610, 15, 250, soft('#fffaf0', '#8e93ae'), 'rx="7"'),
  );
  // The mobile turns once in ten seconds.
  const toys = ['#ff8f6b', '#f2c14e', '#5fb3c9', '#e88aa8', '#8fc07a']
    .map((fill, toy) => {
      // Three whole turns as `at` goes from 0 to 1 bring the toys back to where they began, so the
      // loop has no jump. The five are a fifth of a turn apart. Toy 0 starts at x 1100 with depth
      // 0; at 1/12 it is at 950 with depth 1, nearest to us, with a radius of 29.
      const turn = TURN * (3 * at + toy / 5);
      return { fill, x: 950 + 150 * Math.cos(turn), depth: Math.sin(turn), drop: 96 + 16 * (toy % 2) };
    })
    .sort((one, other) => one.depth - other.depth)
    .map(
      ({ fill, x, depth, drop }) =>
        line([x, 176 + depth * 14, x, 176 + drop], dark, 3) +
        circle(x, 190 + drop, 25 + 4 * depth, soft(fill, '#8089ab')) +
        circle(x + 9, 182 + drop, 7, '#fff', 'opacity=".5"'),
    );
  // At a sway of 1 the blanket's edge rises by 6 at x 960. In the curtains only the control point
  // moves, so their edge shifts by 3 at most.
  const breath = 6 * sway(at, 8);
  // Four rows of ten, with every other row shifted by half a gap.
  const spots = Array.from({ length: 40 }, (_, spot) =>
    circle(
      60 + (spot % 10) * 200 + 100 * (Math.floor(spot / 10) % 2),
      120 + Math.floor(spot / 10) * 180,
      9,
      soft('#f7c9b8', '#3a4470'),
    ),
  );
  // The sleeper and blanket come before the bars, which then stand in front. Books lose as much
  // height as their top is lowered, so all end at 470 on the shelf.
  return seen(
    colours,
    walls(isNight ? ['#2d3260', '#23284e'] : ['#fdeee0', '#f6dccb']) +
      spots.join('') +
      floor(860, isNight) +
      pane(130, 200, 330, 330, colours, at, isNight) +
      `<path d="M90 160H230Q${(210 + breath).toFixed(1)} 420 150 640H90Z" fill="${soft('#8fc6c9', '#4a5484')}"/><path d="M500 160H360Q${(380 + breath).toFixed(1)} 420 440 640H500Z" fill="${soft('#8fc6c9', '#4a5484')}"/>` +
      box(70, 146, 450, 16, wood[2], 'rx="8"') +
      // A shelf with books and a bear.
      box(1400, 470, 400, 18, wood[1], 'rx="5"') +
      ['#e4574a', '#f2b134', '#3f88c5', '#56a873', '#e88aa8', '#5a3f86']
        .map((fill, book) =>
          box(1420 + book * 30, 370 + 14 * (book % 3), 26, 100 - 14 * (book % 3), soft(fill), 'rx="3"'),
        )
        .join('') +
      [
        circle(1656, 372, 15, soft('#b08253')),
        circle(1716, 372, 15, soft('#b08253')),
        circle(1686, 392, 38, soft('#c99a6b', '#6d7594')),
        oval(1686, 446, 42, 34, soft('#c99a6b', '#6d7594')),
        circle(1674, 386, 4, dark),
        circle(1698, 386, 4, dark),
        oval(1686, 402, 13, 9, soft('#f1e3cd', '#8e93ae')),
      ].join('') +
      // The cot and who sleeps in it.
      box(600, 560, 30, 350, wood[0], 'rx="10"') +
      box(1300, 560, 30, 350, wood[0], 'rx="10"') +
      box(630, 756, 670, 90, soft('#fffaf0', '#6d7594')) +
      oval(760, 744, 92, 34, soft('#ffffff', '#8089ab')) +
      circle(776, 716, 44, soft('#f0bf98', '#9aa0bd')) +
      `<path d="M740 706Q752 664 790 670Q820 676 820 708Q780 690 740 706Z" fill="${soft('#7a4a22', '#59617f')}"/>` +
      `<path d="M800 800Q820 ${(690 - breath).toFixed(1)} 960 ${(690 - breath).toFixed(1)}T1290 770V812H800Z" fill="${soft('#5fb3c9', '#4a5484')}"/>` +
      bars.join('') +
      box(606, 598, 718, 24, wood[0], 'rx="10"') +
      box(606, 846, 718, 28, wood[0], 'rx="10"') +
      line([950, 0, 950, 150], dark, 5) +
      oval(950, 164, 158, 17, wood[1]) +
      toys.join('') +
      oval(960, 1000, 520, 56, soft('#f7c9b8', '#46406e')) +
      oval(960, 1000, 440, 42, soft('#fdeee0', '#39355f')) +
      box(1440, 700, 220, 170, wood[1], 'rx="10"') +
      box(1456, 716, 188, 64, wood[0], 'rx="6"') +
      box(1456, 792, 188, 64, wood[0], 'rx="6"') +
      box(1538, 650, 24, 52, wood[2]) +
      shape([1500, 656, 1600, 656, 1578, 580, 1522, 580], soft('#f2c14e', '#ffd98a')) +
      (isNight ? lamp(1550, 630, 130, at, 1.3) : ''),
  );
}

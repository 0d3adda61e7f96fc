/*
 * Draws the garden behind the house as one SVG string, by day or by night. Most groups are built
 * first as strings and then joined from back to front, so the order in the final call decides what
 * covers what. The colours come from DAY or NIGHT, and everything that moves depends on `at`
 * alone.
 */
import { box, chance, circle, line, oval, shape } from '../shapes.mjs';
import { DAY, during, lamp, NIGHT, seen, sway } from './camera.mjs';
import { cat } from './cat.mjs';
import { moths, stars, tree } from './outdoors.mjs';

function fence(top, foot, [light, middle, dark]) {
  // Boards 52 wide stand 60 apart, so the upper rail, drawn first, shows through gaps of 8. The
  // last one starts at 1910 and runs past the right edge.
  const boards = Array.from({ length: 33 }, (_, board) => {
    const x = board * 60 - 10;
    return shape([x, foot, x, top + 16, x + 26, top, x + 52, top + 16, x + 52, foot], board % 3 ? middle : light);
  });
  return box(0, top + 40, 1920, 14, dark) + boards.join('') + box(0, foot - 46, 1920, 12, dark, 'opacity=".5"');
}

export function drawGarden(at, isNight) {
  const colours = isNight ? NIGHT : DAY;
  const { leaf, wood, stone, wall, shade } = colours;
  const shadow = (x, y, rx, ry) => oval(x, y, rx, ry, colours.dark, `opacity="${shade}"`);
  const flowers = Array.from({ length: 22 }, (_, flower) => {
    const [x, y] = [70 + flower * 27, 640 + 26 * chance(flower)];
    const top = x + 4 * sway(at, 7, flower * 0.13);
    const petal = isNight ? '#8b93b5' : ['#ff6f55', '#ffd34d', '#f7f2ff', '#e84a7f'][flower % 4];
    return line([x, y + 34, top, y], leaf[2], 5) + circle(top, y, 11, petal);
  });
  // Stepping stones from near to far: the radius falls from 150 to 64 as y goes from 1030 to 734.
  // The darker oval 8 lower gives each its edge.
  const steps = [
    [1120, 1030, 150, 42],
    [1040, 930, 122, 32],
    [1085, 848, 98, 25],
    [1180, 784, 80, 19],
    [1290, 734, 64, 15],
  ].map(([x, y, rx, ry]) => oval(x, y + 8, rx, ry, stone[1]) + oval(x, y, rx, ry, stone[0]));
  const shed =
    box(1330, 360, 400, 340, wall[0]) +
    box(1630, 360, 100, 340, wall[1]) +
    shape([1296, 372, 1392, 232, 1690, 232, 1766, 372], colours.roof) +
    box(1378, 470, 112, 230, wood[2]) +
    circle(1472, 590, 7, stone[0]) +
    box(1530, 450, 78, 84, colours.glass, isNight ? `opacity="${during(at, 0.35, 0.8) ? 0.9 : 0.16}"` : '') +
    line([1569, 450, 1569, 534], wood[2], 7) +
    line([1530, 492, 1608, 492], wood[2], 7);
  // The lawn starts at 600 and hides the foot of the fence at 610. The second far tree gets at +
  // 0.1, so that the two don't sway in step.
  return seen(
    colours,
    box(0, 0, 1920, 520, 'url(#air)') +
      (isNight
        ? stars(300) + circle(560, 130, 46, '#e6ecff')
        : oval(500 + 60 * sway(at, 1), 120, 150, 22, '#fff', 'opacity=".7"') +
          oval(1240 + 50 * sway(at, 1, 0.3), 180, 120, 18, '#fff', 'opacity=".6"')) +
      tree(300, 520, 0.9, [colours.far, colours.far, colours.far], colours.far, at) +
      tree(1010, 520, 0.8, [colours.far, colours.far, colours.far], colours.far, at + 0.1) +
      box(0, 470, 1920, 140, leaf[2]) +
      fence(392, 610, wood) +
      cat(760, 398, 0.92, colours.cat, at, isNight, 440) +
      box(0, 600, 1920, 480, 'url(#lawn)') +
      shadow(1530, 706, 250, 22) +
      shed +
      flowers.join('') +
      steps.join('') +
      shadow(420, 858, 260, 36) +
      tree(400, 860, 1.42, leaf, wood[2], at) +
      box(640, 790, 230, 20, wood[1], 'rx="6"') +
      box(660, 808, 16, 62, wood[2]) +
      box(834, 808, 16, 62, wood[2]) +
      (isNight ? lamp(1760, 420, 120, at) + moths(1760, 420, at) : circle(1760, 420, 15, '#fff3cf')),
  );
}

/*
 * Draws the hall with its staircase as one SVG string. By day a resident walks through and up the
 * stairs, while by night a small lamp glows there and the window in the door lights up for a time.
 * The stairs, the posts, the handrail and the resident's path all follow the same slope, so a
 * change to one needs a change to the others.
 */
import { looks, person, trousers } from '../people.mjs';
import { box, circle, line, oval, shape } from '../shapes.mjs';
import { DAY, during, errand, lamp, NIGHT, seen, sway } from './camera.mjs';
import { floor, walls } from './indoors.mjs';

/** Somebody goes upstairs, and comes down again. */
function resident(at) {
  const { way, ahead } = errand(at, [0.1, 0.3, 0.6, 0.8]);
  if (!ahead) return '';
  const x = -120 + 2150 * way;
  // The path climbs 0.655 per point, as the steps do with 76 / 116. It meets their corners: at x
  // 1340 y is about 466, and the sixth step starts at 846 - 5 * 76 = 466.
  const y = 872 - Math.max(0, x - 720) * 0.655;
  // The stride follows the place and not the time, so the feet keep pace with the walk at any
  // speed.
  const step = 0.36 * Math.sin(x / 55);
  return person([x, y, 250], { ahead, step, cloth: '#f2b134', ...trousers('#27407c'), ...looks(2, 2) });
}

export function drawStairs(at, isNight) {
  const colours = isNight ? NIGHT : DAY;
  const { leaf, wood, stone, glass, dark } = colours;
  const side = isNight ? '#3a4470' : '#f7f2e6';
  // Each step runs on to the right edge, and the next is painted over it, so only the front part
  // stays visible.
  const steps = Array.from({ length: 10 }, (_, step) => {
    const [x, y] = [760 + step * 116, 846 - step * 76];
    return (
      box(x, y, 1920 - x, 90, side) +
      box(x - 14, y - 8, 144, 18, wood[step % 2], 'rx="5"') +
      box(x, y + 10, 116, 7, dark, 'opacity=".12"')
    );
  });
  const posts = Array.from({ length: 10 }, (_, post) => box(812 + post * 116, 606 - post * 76, 13, 234, wood[1]));
  const frames = [
    [560, 250, 120, 150, '#ff8f6b'],
    [714, 210, 150, 110, '#5f9e7a'],
    [900, 130, 110, 130, '#3f88c5'],
  ].map(
    ([x, y, width, height, fill]) =>
      box(x, y, width, height, wood[2]) +
      box(x + 11, y + 11, width - 22, height - 22, isNight ? '#4d5676' : fill) +
      circle(x + width * 0.62, y + height * 0.4, 17, isNight ? '#6d7594' : '#fff3cf'),
  );
  // Both lower corners shift by the same amount while the shoulders stay, so a coat swings from
  // its hook without getting wider.
  const coats = [
    [90, 300, '#e4574a'],
    [190, 270, '#3f88c5'],
  ].map(
    ([x, length, fill]) =>
      `<path d="M${x} 330Q${x + 38} 300 ${x + 76} 330L${(x + 92 + 2 * sway(at, 3)).toFixed(1)} ${330 + length}H${(x - 16 + 2 * sway(at, 3)).toFixed(1)}Z" fill="${isNight ? '#4d5676' : fill}"/>`,
  );
  // Outside somebody turns the light on for a while.
  const isLit = isNight && during(at, 0.4, 0.75);
  // The resident comes after the steps but before the posts and the rail, and so walks behind the
  // banister.
  return seen(
    colours,
    walls(isNight ? ['#2a3158', '#20284a'] : ['#dfe9df', '#cbdacd']) +
      floor(846, isNight) +
      frames.join('') +
      box(60, 306, 250, 14, wood[2], 'rx="6"') +
      coats.join('') +
      box(350, 330, 190, 516, wood[2]) +
      box(364, 344, 162, 502, isNight ? '#454d74' : '#c0564c') +
      box(392, 380, 106, 150, isLit ? '#ffd98a' : isNight ? '#1b2444' : glass, 'rx="50"') +
      circle(504, 616, 10, stone[0]) +
      steps.join('') +
      // A small light for the night.
      box(612, 756, 36, 44, isNight ? '#8e93ae' : '#fffdf2', 'rx="9"') +
      (isNight ? lamp(630, 776, 62, at) : resident(at)) +
      posts.join('') +
      line([800, 612, 1950, -142], wood[2], 26) +
      box(784, 590, 34, 262, wood[2], 'rx="8"') +
      circle(801, 586, 27, wood[0]) +
      [-84, -50, -18, 16, 52, 88]
        .map((lean, blade) => {
          // Three heights take turns: 700, 654 and 608.
          const top = 700 - 46 * (blade % 3);
          return line(
            [1560, 930, 1560 + lean * 0.7, 820, 1560 + lean * 1.5 + 5 * sway(at, 4, blade * 0.15), top],
            leaf[blade % 3],
            30,
          );
        })
        .join('') +
      shape([1486, 884, 1634, 884, 1610, 1010, 1510, 1010], isNight ? '#6d5f7d' : '#d98d4f') +
      oval(500, 960, 330, 48, isNight ? '#46406e' : '#f2b134') +
      oval(500, 960, 270, 36, isNight ? '#39355f' : '#e4774a'),
  );
}

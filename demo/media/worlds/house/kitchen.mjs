/*
 * Draws the kitchen as one SVG string, from the walls and floor forward to the rug and the cat.
 * Shared shapes come from indoors.mjs, and the local cupboard helper serves both the wall units
 * and the row under the worktop. One swing value moves the pendulum and both curtains, so they
 * keep the same beat.
 */
import { box, circle, line, oval, shape } from '../shapes.mjs';
import { DAY, NIGHT, seen, sway } from './camera.mjs';
import { cat } from './cat.mjs';
import { floor, pane, walls } from './indoors.mjs';

export function drawKitchen(at, isNight) {
  const colours = isNight ? NIGHT : DAY;
  const { leaf, wood, stone } = colours;
  const front = isNight ? ['#3a4470', '#313a62', '#222a4b'] : ['#3f8f8a', '#357d79', '#27605f'];
  const metal = isNight ? '#6d7594' : '#e9edf2';
  // The panel is inset by 12 on all sides, and the handle sits near the right edge at half height,
  // so any size works as long as it leaves room for both.
  const cupboard = (x, y, width, height) =>
    box(x, y, width, height, front[0], 'rx="6"') +
    box(x + 12, y + 12, width - 24, height - 24, front[1], 'rx="5"') +
    box(x + width - 34, y + height / 2 - 24, 8, 48, metal, 'rx="4"');
  // At a sway of 1 this is 7: the pendulum moves 21 to the side, but the curve points of the
  // curtains only 4.2.
  const swing = 7 * sway(at, 15);
  // Order matters here. The pendulum comes before the clock face, which hides its upper end;
  // leaves and fruit come before the pot and the bowl they stand in. The five lower cupboards are
  // 206 wide and 214 apart, so the dark box behind shows as gaps of 8, and the last ends at 1542,
  // just where that box ends. Their feet at 830 meet the top of the floor.
  return seen(
    colours,
    walls(isNight ? ['#2b3358', '#222a4b'] : ['#f6e7cf', '#ecd7b6']) +
      floor(830, isNight) +
      // A window over the sink.
      pane(582, 150, 456, 286, colours, at, isNight) +
      `<path d="M548 112H706Q${(690 + swing * 0.6).toFixed(1)} 250 578 330L548 326Z" fill="${isNight ? '#555c86' : '#ff8f6b'}"/>` +
      `<path d="M1072 112H914Q${(930 + swing * 0.6).toFixed(1)} 250 1042 330L1072 326Z" fill="${isNight ? '#555c86' : '#ff8f6b'}"/>` +
      cupboard(1130, 120, 190, 210) +
      cupboard(1330, 120, 190, 210) +
      // Clock with a pendulum.
      line([330, 230, 330 + swing * 3, 356], wood[0], 7) +
      circle(330 + swing * 3, 360, 17, isNight ? '#8e93ae' : '#f2b134') +
      circle(330, 200, 74, wood[2]) +
      circle(330, 200, 60, isNight ? '#aab0cc' : '#fffdf2') +
      line([330, 200, 330, 158], colours.dark, 7) +
      line([330, 200, 364, 218], colours.dark, 7) +
      // Worktop with a kettle, a plant and a bowl.
      box(470, 560, 1090, 34, wood[0], 'rx="6"') +
      box(480, 590, 1062, 240, front[2]) +
      [480, 694, 908, 1122, 1336].map((x) => cupboard(x, 594, 206, 236)).join('') +
      line([800, 560, 800, 486, 850, 486, 850, 510], metal, 13) +
      `<path d="M1226 560L1240 476H1322L1336 560Z" fill="${isNight ? '#59617f' : '#e4574a'}"/>` +
      line([1232, 500, 1206, 500, 1206, 546], colours.dark, 10) +
      box(1256, 462, 50, 16, colours.dark, 'rx="6"') +
      [-40, -14, 14, 40]
        .map((lean, leafAt) =>
          line(
            [590, 516, 590 + lean * 1.2 + 3 * sway(at, 5, leafAt * 0.2), 452 - 20 * (leafAt % 2)],
            leaf[leafAt % 3],
            20,
          ),
        )
        .join('') +
      shape([552, 508, 628, 508, 616, 560, 564, 560], isNight ? '#6d5f7d' : '#d98d4f') +
      [0, 1, 2]
        .map((fruit) =>
          circle(
            1010 + fruit * 36,
            526 - 12 * (fruit % 2),
            23,
            isNight ? '#6a6f8e' : ['#ff6f55', '#f2b134', '#7fb24a'][fruit],
          ),
        )
        .join('') +
      `<path d="M970 528H1122Q1110 562 1046 562T970 528Z" fill="${stone[0]}"/>` +
      // Fridge, whose small light blinks.
      box(1590, 220, 270, 616, metal, 'rx="18"') +
      box(1590, 424, 270, 8, isNight ? '#4d5674' : '#c2cad6') +
      box(1612, 320, 12, 76, colours.dark, 'rx="6" opacity=".6"') +
      box(1612, 460, 12, 120, colours.dark, 'rx="6" opacity=".6"') +
      circle(1820, 256, 8, '#5ff2a0', `opacity="${sway(at, 16) > 0 ? 1 : 0.25}"`) +
      // A rug, the cat's bowl, and the cat.
      oval(960, 968, 470, 74, isNight ? '#46406e' : '#f7d48a') +
      oval(960, 968, 400, 58, isNight ? '#39355f' : '#ff9f7a') +
      `<path d="M1330 976H1450L1432 1012H1348Z" fill="${isNight ? '#59617f' : '#3f88c5'}"/>` +
      cat(840, 984, 1.5, isNight ? '#8e93ae' : '#fffaf0', at, isNight, 360),
  );
}

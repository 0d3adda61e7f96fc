/*
 * Draws the view out of the front door as SVG text: by day a courier comes up the drive with a
 * parcel and leaves again, by night a cat, a lamp and moths take his place. drawDoor hands street
 * two callbacks, of which onRoad is painted before the hedge and porch last, over everything else.
 * onRoad and visitor share the times in VISIT, so the small figure behind the hedge gives way to
 * the large one on the drive at the same moments.
 */
import { person, trousers } from '../people.mjs';
import { box, circle, line, rise, shape } from '../shapes.mjs';
import { during, errand, lamp, sway } from './camera.mjs';
import { cat } from './cat.mjs';
import { moths } from './outdoors.mjs';
import { street } from './street.mjs';

/** When somebody with a parcel comes up from the gate, is here, leaves, and is gone. */
const VISIT = [0.1, 0.28, 0.46, 0.62];

/** From the front or from behind, in centimetres above the feet. */
function courier(step, isLeaving, parcel) {
  const leg = (x, up) =>
    line([x * 0.8, -88, x, -8 - up], '#1c2b57', 18) + box(x - 10, -11 - up, 20, 11, '#12162e', 'rx="5"');
  const arm = (side) => line([side * 25, -140, side * 33, -114, side * (isLeaving ? 32 : 19), -92], '#27407c', 13);
  const face =
    circle(-5.5, -165, 1.9, '#2b2d42') +
    circle(5.5, -165, 1.9, '#2b2d42') +
    '<path d="M-5 -158Q0 -153 5 -158" fill="none" stroke="#2b2d42" stroke-width="1.6"/>';
  // Later parts cover earlier ones: the coat hides the tops of the legs, and the cap the top of
  // the head. A step of 0.5 lifts one foot by 6 cm, and -0.5 the other.
  return (
    leg(-11, Math.max(0, step) * 12) +
    leg(11, Math.max(0, -step) * 12) +
    box(-27, -150, 54, 70, '#27407c', 'rx="13"') +
    box(-5, -156, 10, 12, '#d79a72') +
    circle(0, -165, 15, isLeaving ? '#2a1a16' : '#d79a72') +
    (isLeaving ? '' : face) +
    `<path d="M-16 -169Q-16 -186 0 -186T16 -169Z" fill="#ff6f55"/>` +
    (isLeaving ? '' : box(-25, -122 + parcel, 50, 36, '#c99a6b') + box(-4, -122 + parcel, 8, 36, '#f1e3cd')) +
    arm(-1) +
    arm(1)
  );
}

function visitor(at) {
  if (!during(at, VISIT[0], VISIT[3])) return '';
  const { way, ahead } = errand(at, VISIT);
  // A metre is 360 / 4.3, about 84 points, when way is 0, which matches the 84 in onRoad, and 360
  // when way is 1.
  const metre = 360 / (1 + 3.3 * (1 - way));
  // The feet stay 1.74 m below the eye line at 372, so they move down as he grows: from about 518
  // to about 998.
  const [x, y] = [925 + 30 * way, 372 + metre * 1.74];
  // The factor ahead keeps the feet still while it is 0.
  const step = ahead * Math.sin(at * 2 * Math.PI * 45);
  // The parcel is handed in below the camera.
  const parcel = 200 * rise(0.32, 0.37, at);
  return `<g transform="translate(${x.toFixed(1)} ${y.toFixed(1)}) scale(${(metre / 100).toFixed(3)})">${courier(step, ahead < 0, parcel)}</g>`;
}

/** On the way to the gate and from it, behind the hedge. */
function onRoad(at, isNight) {
  const [come, leave] = [VISIT[0] - 0.07, VISIT[3] + 0.07];
  if (isNight || !(during(at, come, VISIT[0]) || during(at, VISIT[3], leave))) return '';
  // With both rises at 0 he is at -125, with one at 1 at 925 in the gateway, and with both at 1 at
  // 1975, past the right edge.
  const x = 925 + 1050 * (rise(VISIT[3], leave, at) - 1 + rise(come, VISIT[0], at));
  const step = 0.3 * Math.sin(at * 2 * Math.PI * 45);
  return person([x, 512, 84], {
    ahead: 1,
    step,
    cloth: '#27407c',
    ...trousers('#1c2b57'),
    skin: '#d79a72',
    hair: '#ff6f55',
  });
}

/** The porch that the camera hangs under, and what stands before the steps. */
function porch(at, colours, isNight) {
  const { wood, wall, leaf, dark } = colours;
  const pot = (x, y) =>
    [-46, -22, 0, 24, 48]
      .map((lean, blade) =>
        line(
          [x, y - 66, x + lean * 1.54 + 4.4 * sway(at, 6, blade * 0.17), y - 187 - 26.4 * (blade % 2)],
          leaf[blade % 3],
          26.4,
        ),
      )
      .join('') +
    shape([x - 61.6, y - 92.4, x + 61.6, y - 92.4, x + 44, y, x - 44, y], isNight ? '#6d5f7d' : '#d98d4f');
  return (
    (isNight ? cat(330, 900, 1.4, colours.cat, at, true, 1180) : visitor(at)) +
    pot(500, 1010) +
    pot(1400, 1010) +
    box(700, 1010, 500, 70, isNight ? '#46406e' : '#a8584d', 'rx="10"') +
    box(726, 1028, 448, 60, isNight ? '#39355f' : '#c56f5c', 'rx="6"') +
    shape([0, 0, 1920, 0, 1920, 54, 0, 88], wood[2]) +
    shape([0, 88, 1920, 54, 1920, 70, 0, 106], wood[1]) +
    box(70, 70, 62, 1010, wall[0]) +
    box(118, 70, 18, 1010, wall[1]) +
    (isNight ? lamp(206, 236, 110, at) + moths(206, 236, at) : circle(206, 236, 15, '#fff3cf')) +
    line([134, 200, 206, 200, 206, 222], dark, 8)
  );
}

export const drawDoor = (at, isNight) => street(at, isNight, onRoad, porch);

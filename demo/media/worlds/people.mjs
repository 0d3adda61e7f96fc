import { circle, line, shape } from './shapes.mjs';

const SKIN = ['#f0bf98', '#8d5a3c', '#d79a72', '#5f3b29'];
const HAIR = ['#2a1a16', '#13100f', '#7a4a22', '#1b1412'];
/** Everybody looks a little different. */
export const looks = (one, other) => ({ skin: SKIN[one % 4], hair: HAIR[other % 4] });

export const trousers = (fill) => ({ shorts: fill, thighs: fill, shins: fill });

/**
 * Somebody who stands or walks at a place: x and y of the feet, and how many points a metre has there. All other
 * lengths are metres. `ahead` is 1 to the right, -1 to the left and 0 towards the camera, `step` how far one foot is
 * beside the other, `lift` how high it is, and `hand` where the hand in front is when it does something.
 */
export function person(
  [x, y, metre],
  { skin, hair, cloth, shorts, thighs = skin, shins = cloth, ahead, lean = 0, step = 0, lift = step * 0.35, hand },
) {
  const point = (across, up) => [x + across * metre, y - up * metre];
  const leg = (stride, up) =>
    line([point(lean * 0.3, 0.9), point(stride * 0.55 + 0.04 * ahead, 0.48), point(stride, up)], thighs, 0.15 * metre) +
    line([point(stride * 0.75, 0.26 + up * 0.7), point(stride, up)], shins, 0.16 * metre);
  const arm = (elbow, end) => line([point(lean + 0.02, 1.42), point(...elbow), point(...end)], cloth, 0.13 * metre);
  const swinging = (swing) => arm([lean + swing * 0.5, 1.12], [lean + swing + 0.1 * ahead, 0.98]);
  const hip = (thighs === shorts ? 0.17 : 0.25) + step * 0.2;
  return (
    swinging(-step * 0.9) +
    leg(-step, Math.max(0, lift) + 0.05) +
    leg(step, Math.max(0, -lift) + 0.05) +
    shape([point(-0.23, 0.98), point(0.23, 0.98), point(hip, 0.64), point(-hip, 0.64)], shorts) +
    shape(
      [point(lean - 0.27, 1.5), point(lean + 0.27, 1.5), point(0.22, 0.92), point(-0.22, 0.92)],
      cloth,
      `stroke="${cloth}" stroke-width="${(0.06 * metre).toFixed(1)}" stroke-linejoin="round"`,
    ) +
    (hand ? arm([(lean + hand[0]) / 2, (1.3 + hand[1]) / 2], hand) : swinging(step * 0.9)) +
    circle(...point(lean * 1.3, 1.73), 0.155 * metre, skin) +
    circle(...point(lean * 1.3 - 0.015 * ahead, 1.79), 0.14 * metre, hair)
  );
}

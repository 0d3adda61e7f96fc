// What lies around a house.
import { chance, circle, shape } from '../shapes.mjs';
import { sway } from './camera.mjs';

/** Moths around a lamp. */
export const moths = (x, y, at) =>
  [0, 1, 2]
    .map((moth) =>
      circle(x + 74 * sway(at, 5 + moth, moth * 0.3), y + 46 * sway(at, 7 + moth * 2, moth * 0.2), 5, '#fff3cf'),
    )
    .join('');

/** A round crown, whose leaves move a little on their own. */
export function tree(x, foot, size, [middle, light, dark], trunk, at) {
  // Offsets and radii count from the foot at size 1. Later puffs cover earlier ones, so the light
  // ones come last.
  const crown = [
    [-78, -250, 96, dark],
    [84, -240, 92, dark],
    [-34, -330, 104, middle],
    [58, -330, 92, middle],
    [4, -230, 112, middle],
    [-52, -352, 50, light],
    [34, -372, 44, light],
    [-10, -270, 52, light],
  ].map(([dx, dy, r, fill], puff) => {
    // Two sways of different pace add up to 9 at most, if each stays within 1, and the puff's
    // number shifts both, so the crown doesn't move as one block.
    const move = 6 * sway(at, 6, puff * 0.07) + 3 * sway(at, 11, puff * 0.21);
    return circle(x + (dx + move) * size, foot + (dy + move * 0.25) * size, r * size, fill);
  });
  return (
    shape(
      [x - 20 * size, foot, x - 12 * size, foot - 240 * size, x + 12 * size, foot - 240 * size, x + 22 * size, foot],
      trunk,
    ) + crown.join('')
  );
}

/**
 * The three offsets give place, height and size separate chance values. Without `at`, the stars
 * stand still.
 */
export const stars = (bottom) =>
  Array.from({ length: 26 }, (_, star) =>
    circle(1920 * chance(star), bottom * chance(star + 0.5), 2.5 + 2 * chance(star + 0.8), '#dfe6ff'),
  ).join('');

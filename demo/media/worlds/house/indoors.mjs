// What the rooms of a house are made of.
import { box, chance, circle, line, oval } from '../shapes.mjs';
import { sway } from './camera.mjs';

/**
 * This fills the whole picture, so it has to come before anything else in a room.
 */
export const walls = ([wall, ceiling]) => box(0, 0, 1920, 1080, wall) + box(0, 0, 1920, 46, ceiling);

/** Boards that run towards the camera. */
export function floor(top, isNight) {
  // Seams spread by 1.7 from the middle at 960: one that starts at -80 ends at -808, and one at
  // 964 ends at about 967, nearly upright.
  const seams = Array.from({ length: 12 }, (_, seam) => {
    const x = seam * 174 - 80;
    return line([x, top, 960 + (x - 960) * 1.7, 1080], isNight ? '#3e4662' : '#b08253', 4, 'opacity=".5"');
  });
  return (
    box(0, top, 1920, 1080 - top, isNight ? '#27304f' : '#dcb083') +
    seams.join('') +
    box(0, top - 4, 1920, 10, isNight ? '#2c3350' : '#8d6440', 'opacity=".5"')
  );
}

/** A window with what is behind it, by day or by night. */
export function pane(x, y, width, height, { leaf }, at, isNight) {
  // The first puff reaches 14 to the left of the window even before it sways. Nothing clips it;
  // the frame, drawn afterwards, covers it.
  const bush = [0, 1, 2, 3].map((puff) =>
    circle(
      x + 30 + puff * 46 + 4 * sway(at, 6, puff * 0.1),
      y + height - 12 - 34 * chance(puff + 3),
      44,
      leaf[puff % 2 ? 0 : 2],
    ),
  );
  // The stroke of 22 lies on a rectangle 10 outside the pane, so the frame takes up 21 on each
  // side beyond the given size.
  const frame = isNight ? '#6d7594' : '#fffaf0';
  return (
    box(x, y, width, height, 'url(#air)') +
    (isNight
      ? circle(x + width * 0.76, y + height * 0.26, 30, '#e6ecff') +
        circle(x + width * 0.24, y + height * 0.2, 4, '#dfe6ff') +
        circle(x + width * 0.42, y + height * 0.36, 3, '#dfe6ff')
      : oval(x + width * 0.6 + 22 * sway(at, 1), y + height * 0.24, width * 0.18, 14, '#fff', 'opacity=".8"')) +
    bush.join('') +
    box(x + width / 2 - 7, y, 14, height, frame) +
    `<rect x="${x - 10}" y="${y - 10}" width="${width + 20}" height="${height + 20}" fill="none" stroke="${frame}" stroke-width="22"/>`
  );
}

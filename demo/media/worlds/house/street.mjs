/*
 * Draws the street as seen from the house, as a common backdrop for other scenes. street paints
 * sky, houses and road, then calls `road`, covers it with hedge, lawn, drive and gateposts, and
 * calls `before` at the very end. Both callbacks run by day and by night, so each must itself
 * return an empty string when it has nothing to show.
 */
import { box, chance, circle, line, oval, shape } from '../shapes.mjs';
import { DAY, during, NIGHT, seen, sway } from './camera.mjs';
import { stars, tree } from './outdoors.mjs';

/** A car from the side, on its way to the left. */
export const carAt = (x, paint, isNight) =>
  `<path d="M${x.toFixed(1)} 452q4 -52 52 -58l46 -48h118l58 50q42 6 42 56z" fill="${isNight ? '#59617f' : paint}"/>` +
  `<path d="M${(x + 70).toFixed(1)} 394l36 -36h100l42 38z" fill="${isNight ? '#27304f' : '#d3ecf0'}"/>` +
  (isNight ? `<path d="M${(x + 6).toFixed(1)} 420l-330 -34v86z" fill="#ffe9b0" opacity=".3"/>` : '') +
  circle(x + 66, 452, 25, '#1c2036') +
  circle(x + 252, 452, 25, '#1c2036') +
  circle(x + 14, 420, 9, isNight ? '#fff3cf' : '#eef4ff');

/** Once a round somebody drives by. */
const passing = (at, isNight) =>
  during(at, 0.4, 0.51) ? carAt(2300 - ((at - 0.4) / 0.11) * 2700, '#3f88c5', isNight) : '';

/**
 * The view towards the street: `road` draws who is there, behind the hedge, and `before` what is on this side of it.
 */
export function street(at, isNight, road, before) {
  const colours = isNight ? NIGHT : DAY;
  const { leaf, wood, stone, wall } = colours;
  // Rounding up leaves no bare end: 640 / 62 gives 11 bushes. Adding `from` to the number makes
  // the two hedges differ in outline.
  const hedge = (from, to) =>
    Array.from({ length: Math.ceil((to - from) / 62) }, (_, bush) =>
      circle(
        from + 30 + bush * 62 + 2.5 * sway(at, 7, bush * 0.11),
        474 - 14 * chance(bush + from),
        52,
        bush % 2 ? leaf[0] : leaf[2],
      ),
    ).join('') + box(from, 474, to - from, 120, leaf[0]);
  // Left edge, width and height. With a height of 300 the walls start at 190 and the ridge is at
  // 76.
  const houses = [
    [90, 330, 300],
    [620, 280, 250],
    [1480, 340, 310],
  ].map(([x, width, height], house) => {
    // The middle house has light only for part of the night, the other two throughout.
    const isLit = isNight && (house !== 1 || during(at, 0.15, 0.7));
    const pane = (dx) =>
      box(x + dx, 410 - height * 0.48, 54, 62, isNight ? (isLit ? '#ffd98a' : '#1b2444') : colours.glass);
    // The second window starts at width - 108 and is 54 wide, which leaves 54 beside it, as on the
    // left.
    return (
      box(x, 400 - height * 0.7, width, height * 0.7, isNight ? '#303a60' : ['#ecd9c0', '#d9e3df', '#f0e2cf'][house]) +
      shape(
        [x - 24, 404 - height * 0.7, x + width / 2, 400 - height * 1.08, x + width + 24, 404 - height * 0.7],
        isNight ? '#232a50' : ['#a8584d', '#5d7a8c', '#9a6a4f'][house],
      ) +
      pane(54) +
      pane(width - 108)
    );
  });
  // The road starts at 372 and hides the feet of the houses at 400. The lines across the drive
  // follow its edges: row 0 would be its far end and row 1 its near end, so 0.38 lies at about y
  // 712, from 507 to 1359.
  return seen(
    colours,
    box(0, 0, 1920, 400, 'url(#air)') +
      (isNight ? stars(180) : oval(900 + 60 * sway(at, 1), 76, 150, 20, '#fff', 'opacity=".7"')) +
      houses.join('') +
      box(0, 372, 1920, 130, isNight ? '#2a3254' : '#8f95a3') +
      passing(at, isNight) +
      road(at, isNight) +
      hedge(0, 640) +
      hedge(1210, 1920) +
      box(0, 560, 1920, 520, 'url(#lawn)') +
      // The drive comes towards the house.
      shape([664, 486, 1186, 486, 1640, 1080, 250, 1080], stone[1]) +
      [0.16, 0.38, 0.68]
        .map((row) =>
          line(
            [664 - 414 * row, 486 + 594 * row, 1186 + 454 * row, 486 + 594 * row],
            stone[0],
            4 + 6 * row,
            'opacity=".6"',
          ),
        )
        .join('') +
      box(628, 420, 44, 190, wall[0]) +
      box(620, 404, 60, 22, wall[1]) +
      box(1180, 420, 44, 190, wall[0]) +
      box(1172, 404, 60, 22, wall[1]) +
      tree(1640, 720, 1.12, leaf, wood[2], at) +
      before(at, colours, isNight),
  );
}

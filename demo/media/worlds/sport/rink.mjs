// Ice hockey, seen from the stand. Each side attacks once.
import { looks, person } from '../people.mjs';
import { line, oval, shape } from '../shapes.mjs';
import { arc, gameOf, TURN } from './game.mjs';
import { boards, floodlit, goal, stand, stillCameraOf } from './stadium.mjs';

/** Metres. */
const [LENGTH, BREADTH, CORNER] = [38, 23, 6.5];
const CENTRE = LENGTH / 2;
const MIDDLE = BREADTH / 2;
const SIDES = [
  { cloth: '#e8443f', shorts: '#3a1f45', thighs: '#3a1f45', hair: '#ffd34d' },
  { cloth: '#2f6fc4', shorts: '#16264f', thighs: '#16264f', hair: '#16264f' },
];

const game = gameOf({
  seconds: 15.36,
  length: LENGTH,
  breadth: BREADTH,
  formation: [
    [4.4, MIDDLE],
    [11, 7],
    [11.5, 16],
    [19, 4.5],
    [21, 11],
    [18, 18.5],
  ],
  focus: (at) => [CENTRE + 12 * Math.sin(TURN * (at - 0.25)), MIDDLE + 4 * Math.sin(TURN * 2 * at + 0.5)],
  follow: [0.72, 0.42],
  edge: 15.5,
  sways: 0.5,
  strides: 14,
  attacks: 2,
  hasKeepers: true,
  reach: 1.3,
  passes: { first: 12, speed: 13, shot: 20, held: 1, least: 5, last: 2.6 },
});
const see = stillCameraOf({ x: CENTRE, y: -21, z: 23, ahead: 14.5, zoom: 2080 });

/** The boards from the near left corner around the far side to the near right one. */
const AROUND = [
  [0, 0],
  ...arc(CORNER, BREADTH - CORNER, CORNER, TURN / 2, TURN / 4),
  ...arc(LENGTH - CORNER, BREADTH - CORNER, CORNER, TURN / 4, 0),
  [LENGTH, 0],
];
const [RED, BLUE] = ['#e2474f', '#2f6fc4'];
const CIRCLES = [7.5, 30.5].flatMap((x) => [6, 17].map((y) => [x, y, RED]));

function surroundings() {
  const far = (along, back, up) => see(along, BREADTH + 1 + back * 0.62, up * 0.62);
  const ends = [-1, 1].map((side) => (along, back, up) => see(CENTRE + side * (20 + back * 0.62), along, up * 0.62));
  return ends.map((end) => stand(end, -8, BREADTH + 1)).join('') + stand(far, -1, LENGTH + 1);
}

function ice() {
  const flat = (points) => points.map((point) => see(...point));
  const across = (x, half, colour, from = 0) =>
    shape(
      flat([
        [x - half, from],
        [x + half, from],
        [x + half, BREADTH - from],
        [x - half, BREADTH - from],
      ]),
      colour,
    );
  const wall = (from, to, fill, more) =>
    shape([...AROUND.map(([x, y]) => see(x, y, from)), ...AROUND.map(([x, y]) => see(x, y, to)).reverse()], fill, more);
  const circles = [[CENTRE, MIDDLE, BLUE], ...CIRCLES].map(([x, y, colour]) => {
    const [spotX, spotY, metre] = see(x, y);
    return line(flat(arc(x, y, 3.3)), colour, 5) + oval(spotX, spotY, 0.4 * metre, 0.2 * metre, colour);
  });
  return (
    wall(1, 2.4, '#bfe3ff', 'opacity=".2"') +
    wall(0, 1.15, '#f4f8ff') +
    boards((along, _, up) => see(CORNER + along * 0.794, BREADTH, 0.15 + up * 0.77), 0, 31.5) +
    shape(flat(AROUND), '#dcebf7') +
    shape(flat(arc(3.2, MIDDLE, 1.8, -TURN / 4, TURN / 4)), '#8fc4ee') +
    shape(flat(arc(34.8, MIDDLE, 1.8, TURN / 4, (3 * TURN) / 4)), '#8fc4ee') +
    circles.join('') +
    across(3.2, 0.05, RED, 1.1) +
    across(34.8, 0.05, RED, 1.1) +
    across(CENTRE, 0.16, RED) +
    across(13.5, 0.16, BLUE) +
    across(24.5, 0.16, BLUE) +
    wall(0, 0.2, '#f2c14e')
  );
}

function skater([x, y, metre], side, number, gait) {
  const ahead = side ? -1 : 1;
  const point = (across, up) => [x + ahead * across * metre, y - up * metre];
  const body = person([x, y, metre], {
    ...looks(number + side, 0),
    ...SIDES[side],
    ...gait,
    ahead,
    hand: [0.42 * ahead, 1.02],
  });
  const pads = number
    ? ''
    : [-0.2, 0.2].map((leg) => line([point(leg, 0.62), point(leg * 1.5, 0.12)], '#fff3d6', 0.27 * metre)).join('');
  return body + pads + line([point(0.2, 1.25), point(1.05, 0.04), point(1.35, 0.04)], '#7a4a22', 0.065 * metre);
}

export function drawRink(at) {
  const { place } = game.ball(at);
  const [x, y, metre] = see(...place);
  const sliding = { y: place[1], shadow: '', drawn: oval(x, y, 0.16 * metre, 0.09 * metre, '#14173a') };
  return floodlit(
    surroundings() +
      ice() +
      goal(see, [3.2, 2.5], [10.5, 12.5], [1.22, 1], RED) +
      goal(see, [34.8, 35.5], [10.5, 12.5], [1.22, 1], RED) +
      game.drawn(see, at, skater, '#5f7fa8', sliding),
    160,
  );
}

import { expect, test } from 'vitest';
import { type Direction, nearest } from './geometry';

/** "left,top" of an element of 100 by 100, or "left,top,width,height". */
function box(place: string) {
  const [left = 0, top = 0, width = 100, height = 100] = place.split(',').map(Number);
  return { left, top, right: left + width, bottom: top + height };
}

test.each<[string, Direction, string, number]>([
  ['an element around the source is no candidate', 'right', '0,0,1920,1080', -1],
  ['an element over the source is a candidate if both its edges lie further on', 'right', '550,500', 0],
  ['sideways a far element in line wins over a near one out of line', 'right', '620,390 1500,590', 1],
  ['down an element in line loses to one out of line that ends above it', 'down', '590,1400 700,650', 1],
  ['down an element in line wins over one out of line that reaches down beside it', 'down', '590,700 610,650', 0],
  ['distance along the arrow weighs more than distance across it', 'down', '410,620 500,635', 0],
  ['of two elements at the same distance the left one wins', 'up', '560,300 440,300', 1],
  ['edges that only touch are not in line', 'left', '380,600 100,450', 1],
])('%s', (_rule, direction, others, winner) => {
  expect(nearest(box('500,500'), others.split(' ').map(box), direction)).toBe(winner);
});

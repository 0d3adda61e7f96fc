import { expect, test } from 'vitest';
import { washStops } from './wash-stops';

test('a wash spreads its opacities evenly, unless it has stops', () => {
  expect(washStops([0.85, 1])).toEqual([
    [0, 0.85],
    [1, 1],
  ]);
  expect(washStops([0.1, 0.2, 0.3]).map(([offset]) => offset)).toEqual([0, 0.5, 1]);
  expect([washStops([0.4], []), washStops()]).toEqual([[[0, 0.4]], []]);
  const stops = [
    [1, 1.4],
    [0.5, Number.NaN],
    [0, -0.2],
  ] as const;
  expect(washStops([0.5], stops)).toEqual([
    [0, 0],
    [0.5, 0],
    [1, 1],
  ]);
});

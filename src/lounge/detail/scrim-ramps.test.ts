import { expect, test } from 'vitest';
import { SPOTLIGHT_FADE, scrimRamp } from './scrim-ramps';

test('a ramp is painted as a gradient of its colour', () => {
  expect(scrimRamp('#0a0b0c', SPOTLIGHT_FADE, 'down')).toBe(
    'linear-gradient(to bottom, rgba(10, 11, 12, 0) 0%, rgba(10, 11, 12, 0) 55%, rgba(10, 11, 12, 1) 100%)',
  );
  expect(scrimRamp('transparent', [[0.3333, 1]], 'right')).toBe('linear-gradient(to right, transparent 33.3%)');
});

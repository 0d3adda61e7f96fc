import { expect, test } from 'vitest';
import { FocusRescue, RailFocusOwner, railKeyYields, railYields } from './focus-rescue';

test('a guarded rescue acts whenever focus is on the rail, until a key moves focus or 3 s have passed', () => {
  const rescue = new FocusRescue();
  expect(rescue.take('card', 'rail', 0)).toBeNull();
  rescue.arm('guarded', 1000);
  expect(rescue.take('card', 'content', 1120)).toBeNull();
  expect(rescue.take('card', 'rail', 1120)).toBe('card');
  expect(rescue.take('card', 'rail', 1450)).toBe('card');
  expect(rescue.take('card', 'rail', 999)).toBeNull();
  expect(rescue.take('card', 'rail', 4000)).toBeNull();
  rescue.remoteKey('select', 1);
  expect(rescue.waiting(1500)).toBe(true);
  rescue.remoteKey('left', 1);
  expect(rescue.waiting(1500)).toBe(false);
});

test('an unguarded rescue acts once, wherever focus is, and waits for its target', () => {
  const rescue = new FocusRescue();
  rescue.arm('unguarded', 0);
  expect(rescue.take(null, 'content', 1)).toBeNull();
  expect(rescue.take('card', 'content', 1)).toBe('card');
  expect(rescue.take('card', 'content', 1)).toBeNull();
});

test('the rail gives up the first focus at a press or its own end', () => {
  expect([railYields(false, true), railYields(true, true), railYields(false, false)]).toEqual([false, true, true]);
  expect(railKeyYields('down', 1, false)).toBe(true);
  expect(railKeyYields('down', 1, true)).toBe(false);
});

test('the late blur of one rail member does not take focus from the next', () => {
  const owner = new RailFocusOwner();
  owner.focus('hub');
  owner.focus('pins');
  expect([owner.blur('hub'), owner.blur('pins'), owner.blur('pins')]).toEqual([false, true, false]);
});
